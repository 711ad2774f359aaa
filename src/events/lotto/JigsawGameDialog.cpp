#include "events/lotto/JigsawGameDialog.h"

#include <algorithm>

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameMarkerProgressBar.h"
#include "events/screens/PrizeRow.h"
#include "model/events/JigsawLottoRules.h"
#include "schema/land_progress.h"
#include "ui/UIService.h"

UI_TEMPLATE(JigsawMetaGamePiece, image, newPieceAnimation, newPieceEffect)
UI_TEMPLATE(JigsawGameDialog, progressBar, stageRewards, places, shadows, puzzlePieces, pictureArea, waitingObject,
            hintObject, completeAnimator, currencyDisplayList)
UI_TRIGGERS(JigsawGameDialog, completeAnimator, {"Complete", {}})

// ---- A piece

void JigsawMetaGamePiece::SetImage(const GlobalContext& context, const std::string& sheet, const std::string& sprite,
                                   bool collected, Image& shadowBelow) {
    shadow = &shadowBelow;
    for (Image* part : {image.get(), shadow.get()}) {
        context.uiService->SetSpriteImage(sheet, sprite, *part);
        part->object->SetActive(collected);
    }
    newPieceEffect->SetActive(false);
}
void JigsawMetaGamePiece::Hide() {
    image->object->SetActive(false);
    shadow->object->SetActive(false);
}
void JigsawMetaGamePiece::ShowNewCollectedPiece() {
    object->MoveToFront();  // above all others on its way; where it lies, none covers another
    image->object->SetActive(true);
    shadow->object->SetActive(true);
    newPieceEffect->SetActive(true);
    newPieceAnimation->Play();
}

// ---- The picture

void JigsawGameDialog::Init(const JigsawLottoTournamentMetaGameTemplate& event, Action whenClosed) {
    jigsaw = event.Clone();
    ShowEvent(jigsaw, std::move(whenClosed));
    progressBar->onRewardSpriteIconClicked.Add<&JigsawGameDialog::OnStageClicked>(this);
    InitProgressBar();
    currencyDisplays.Init(*globalContext, currencyDisplayList);
    hintObject->SetActive(PiecesFound() < JigsawLottoRules(*jigsaw).TotalNumPieces());
    const bool isDrawn = JigsawLottoRules::DrawnPicture(Progress());
    waitingObject->SetActive(!isDrawn);
    pictureArea->SetActive(isDrawn);
    if (isDrawn) {
        ShowPicture();
    } else {
        StartLastingRoutine(WaitForPicture());
    }
}

int32_t JigsawGameDialog::PiecesFound() const {
    return JigsawLottoRules(*jigsaw).PiecesFound(*globalContext->player);
}

// The answer that should have brought it when the event began may have got lost.
Routine JigsawGameDialog::WaitForPicture() {
    constexpr double kPauseSeconds = 2;
    while (!JigsawLottoRules::DrawnPicture(Progress())) {
        if (HasEnded()) co_return waitingObject->SetActive(false);
        Answer<bool> drawn = AskForDraw(*globalContext, *jigsaw);
        const bool isDrawn = co_await drawn;
        if (!isDrawn) co_await Wait{kPauseSeconds};
    }
    waitingObject->SetActive(false);
    pictureArea->SetActive(true);
    ShowPicture();
    ShowNewJigsawPieces(newPiecesToShow);
}

std::vector<int32_t> JigsawGameDialog::CollectedPieceNumbers() const {
    const AdditionalMetaProgressInfo* drawn = JigsawLottoRules::DrawnPicture(Progress());
    if (!drawn) return {};
    const size_t found = std::min(static_cast<size_t>(std::max(PiecesFound(), 0)), drawn->numbers.size());
    return {drawn->numbers.begin(), drawn->numbers.begin() + static_cast<std::ptrdiff_t>(found)};
}

void JigsawGameDialog::ShowPicture() {
    const AdditionalMetaProgressInfo& drawn = *JigsawLottoRules::DrawnPicture(Progress());
    const std::vector<int32_t> collected = CollectedPieceNumbers();
    ArrangePieces();
    const auto& pictures = std::as_const(*jigsaw).jigsawImages;
    if (pictures.empty()) return;
    const SpriteGroup& picture = pictures[static_cast<size_t>(std::max(drawn.longValue, int64_t{0})) % pictures.size()];
    for (size_t i = 0; i < puzzlePieces.size(); ++i) {
        const int32_t number = static_cast<int32_t>(i) + 1;
        puzzlePieces[i]->SetImage(*globalContext, picture.spritesheet.str(),
                                  picture.spriteNamePrefix + (number < 10 ? "0" : "") + std::to_string(number),
                                  Contains(collected, number), *shadows[i]);
    }
}

// Row by row. A piece's sprite reaches a quarter of a place beyond it on all sides: there are its tabs.
void JigsawGameDialog::ArrangePieces() {
    constexpr float kTab = 40.f / 168;
    constexpr Vec2 kShadow = {5, -10};
    const int columns = std::max(jigsaw->width, 1), rows = std::max(jigsaw->height, 1);
    ScrollItemManager<Image>(places).GetScrollItems(columns * rows);
    ScrollItemManager<JigsawMetaGamePiece>(puzzlePieces).GetScrollItems(columns * rows);
    ScrollItemManager<Image>(shadows).GetScrollItems(static_cast<int>(puzzlePieces.size()));
    const Vec2 area = pictureArea->Size();
    const float side = std::min(area.x / static_cast<float>(columns), area.y / static_cast<float>(rows));
    for (int i = 0; i < columns * rows; ++i) {
        const Vec2 corner = {side * static_cast<float>(i % columns), -side * static_cast<float>(i / columns)};
        Object& place = *places[i]->object;
        place.SetSize(Vec2{side, side});
        place.SetPosition(corner);
        const Vec2 center = {corner.x + side * .5f, corner.y - side * .5f};
        for (const auto& [part, offset] :
             {std::pair(puzzlePieces[i]->object, Vec2{}), std::pair(shadows[i]->object, kShadow)}) {
            part->SetSize(Vec2{side * (1 + 2 * kTab), side * (1 + 2 * kTab)});
            part->SetPosition(center + offset);
        }
    }
}

// ---- New pieces

void JigsawGameDialog::ShowNewJigsawPieces(int32_t numNewPieces) {
    newPiecesToShow = numNewPieces;
    InitProgressBar();  // they may have come while this was open
    const std::vector<int32_t> collected = CollectedPieceNumbers();
    if (collected.empty() || numNewPieces < 1) return;
    std::vector<Ref<JigsawMetaGamePiece>> newPieces;
    const size_t count = std::min(static_cast<size_t>(numNewPieces), collected.size());
    for (size_t i = collected.size() - count; i < collected.size(); ++i) {
        const size_t piece = static_cast<size_t>(collected[i] - 1);
        if (piece >= puzzlePieces.size()) continue;
        puzzlePieces[piece]->Hide();
        newPieces.push_back(puzzlePieces[piece]);
    }
    isLanding = true;
    StartLastingRoutine(LandNewPieces(std::move(newPieces)));
}
Routine JigsawGameDialog::LandNewPieces(std::vector<Ref<JigsawMetaGamePiece>> newPieces) {
    constexpr double kLookSeconds = 1, kSecondsForAll = .4;  // they lie there before a gift opens
    co_await Wait{kLookSeconds};
    for (const auto& piece : newPieces) {
        piece->ShowNewCollectedPiece();
        co_await Wait{kSecondsForAll / static_cast<double>(newPieces.size())};
    }
    isLanding = false;
}
Routine JigsawGameDialog::Celebrate() {
    constexpr double kLandingSeconds = 1;
    while (isLanding) co_await NextFrame{};
    co_await Wait{kLandingSeconds};
    completeAnimator->SetTrigger("Complete");
}

// ---- Stages

void JigsawGameDialog::UpdateProgress() {
    InitProgressBar();
    if (PiecesFound() >= JigsawLottoRules(*jigsaw).TotalNumPieces()) StartLastingRoutine(Celebrate());
}

void JigsawGameDialog::InitProgressBar() {
    const std::vector<int32_t> levels = JigsawLottoRules(*jigsaw).StageLevels();
    const auto& claimed = std::as_const(Progress()).roundsProgress;
    const auto next = std::ranges::find_if(levels, [&](int32_t level) { return !Contains(claimed, level); });
    const int reached = static_cast<int>(next - levels.begin());
    float amount = 0;
    if (next != levels.end()) {
        const float from = reached > 0 ? static_cast<float>(next[-1]) : 0, to = static_cast<float>(*next);
        amount = std::clamp((static_cast<float>(PiecesFound()) - from) / (to - from), 0.f, 1.f);
    }
    if (progressBar->IsInitialized()) {
        progressBar->SetProgress(reached, amount);
    } else {
        progressBar->Init(levels, reached, amount, true);
    }
}

void JigsawGameDialog::OnStageClicked(int index, Vec2) {
    const std::vector<int32_t> levels = JigsawLottoRules(*jigsaw).StageLevels();
    const MetaGameReward* stage = std::as_const(*jigsaw).stageRewards.Find(levels[index]);
    if (!stage) return;
    const int32_t land = globalContext->LandNumber();
    stageRewards->Show(*globalContext, EventPrizes::Of(*stage, globalContext->Config(), land));
}
