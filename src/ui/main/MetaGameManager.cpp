#include "ui/main/MetaGameManager.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "ui/MainDialogPage.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(MetaGameButton, button, background, backgrounds, iconImage, progressImage, endTimeDisplay)
UI_TEMPLATE(MetaGameManager, animator, leftList, rightList, buttonTemplate, maxButtonsOnASide)
UI_TRIGGERS(MetaGameManager, animator, {"visible", {}}, {"!visible", {}})

// ---- A button

void MetaGameButton::Init(GlobalContext& context, const MetaGameTemplate& event, size_t number, Action whenEnded) {
    globalContext = &context;
    eventId = event.id.str();
    background->SetSprite(backgrounds.all[number % backgrounds.all.size()]);
    context.uiService->SetMetaGameIcon(event, *iconImage);
    endTimeDisplay->SetEndTimeFormatText({});
    endTimeDisplay->Init(
        MetaGameService::GetEndTime(*context.player, context.Config(), event, context.serverTime->NowMs()), context);
    endTimeDisplay->onTimeEnded.Set(std::move(whenEnded));
    button->SetAction<&MetaGameButton::Open>(this);
    UpdateProgressBar();
}

const MetaGameTemplate* MetaGameButton::Event() const {
    return globalContext->Config().GetMetaGameById(eventId);
}

void MetaGameButton::UpdateProgressBar() {
    const MetaGameTemplate* event = Event();
    if (!event) return;
    PlayerTO& player = *globalContext->player;
    const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(player, *event, globalContext->Config(),
                                                                            globalContext->serverTime->NowMs());
    progressImage->SetFill(MetaGame::Of(*event)->GetButtonProgressValue(player, progress).normalizedProgress());
}

void MetaGameButton::Open() {
    if (const MetaGameTemplate* event = Event()) MetaGame::Of(*event)->ShowMetaGameDialog(*globalContext, {});
}

// ---- All of them

static int CountShown(const Object& list) {
    const auto children = list.Children();
    return static_cast<int>(
        std::count_if(children.begin(), children.end(), [](const auto& child) { return child->IsActive(); }));
}

void MetaGameManager::Init(GlobalContext& context) {
    globalContext = &context;
    InitMetaGames();
}

void MetaGameManager::InitMetaGames() {
    if (!globalContext) return;
    for (const auto& old : std::exchange(buttons, {})) old->object->Destroy();
    const auto running = MetaGameService::GetAllInProgressMetaGames(*globalContext->player, globalContext->Config(),
                                                                    globalContext->serverTime->NowMs());
    for (const MetaGameTemplate* event : running) {
        const bool wantsRight = MetaGame::Of(*event)->IsButtonPlacedOnTheRightSide();
        Object* list = nullptr;
        for (Object* side : {wantsRight ? rightList.get() : leftList.get(), leftList.get(), rightList.get()}) {
            if (!list && CountShown(*side) < maxButtonsOnASide) list = side;
        }
        if (!list) break;
        buttons.emplace_back(buttonTemplate.Instantiate(list));
        buttons.back()->Init(*globalContext, *event, buttons.size(), Action::To<&MetaGameManager::InitMetaGames>(this));
    }
}

void MetaGameManager::SetMainDialogPage(const MainDialogPage& page) {
    animator->SetBool("visible", page.ShowsEvents());
}
void MetaGameManager::RefreshMetaGameProgressUI() const {
    for (const auto& button : buttons) button->UpdateProgressBar();
}
