#include "game/cards/ChestDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/ChestBonus.h"
#include "game/board/items/MergeItemService.h"
#include "game/cards/CardRevealAnimator.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "game/cards/ChestOpeningView.h"
#include "game/combat/AttackRaidCrateTransition.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/items.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(ChestCardSlotSelector, cardParents)
UI_TEMPLATE(ChestDialog, rowTemplate, cardSlotRowParent, cardRevealAnimatorParent, finishButton, hurryButton,
            numOfCards, bonusBannerText, ribbonText, textFormat, waitingIndicator, animator, chestView,
            chestPositionAnimator, activateAudio, cardAppearedAudio)
UI_TRIGGERS(ChestDialog, animator, {"Appear", {}}, {"ShowBonusRewardBanner", {}}, {"Disappear", {}})

const std::vector<Ref<Object>>& ChestCardSlotSelector::InstantiateCardRevealSlots(int count) {
    for (size_t i = 0; i < cardParents.size(); ++i) {
        cardParents[i]->Parent()->SetActive(static_cast<int>(i) < count);
    }
    return cardParents;
}

// ---- Opening

void ChestDialog::Show(GlobalContext& context, std::vector<std::string> chestIds, const ChestOpening& opening,
                       Action whenOver) {
    if (chestIds.empty()) return whenOver();
    MainDialog* main = context.rootUI->GetMainDialog();
    Component* owner = main ? static_cast<Component*>(main) : &context;  // a new login ends the row of chests
    if (ChestDialog* open = context.rootUI->GetDialog<ChestDialog>(); open && open->callbacks.onChestProcessFinished) {
        // That chest comes first, and whatever waits behind it.
        Action& next = open->callbacks.onChestProcessFinished;
        next = Assured({owner, [&context, chestIds, opening, whenOver, before = std::exchange(next, {})] {
                            before();
                            Show(context, chestIds, opening, whenOver);
                        }});
        return;
    }
    const std::string first = chestIds.front();
    chestIds.erase(chestIds.begin());
    ChestCallbacks shown;
    shown.onChestProcessFinished = {
        owner, [&context, chestIds, opening, whenOver] { Show(context, chestIds, opening, whenOver); }};
    context.rootUI->Open<ChestDialog>(first, opening, shown);
}

void ChestDialog::ShowRewarded(GlobalContext& context, std::vector<std::string> chestIds, Action whenOver) {
    Show(context, std::move(chestIds), {.isRewardChest = true}, std::move(whenOver));
}

void ChestDialog::Begin(ChestCallbacks newCallbacks) {
    callbacks = std::move(newCallbacks);
    callbacks.onChestProcessFinished = Assured(callbacks.onChestProcessFinished);
    finishButton->object->SetActive(false);
    finishButton->SetAction<&ChestDialog::OnFinishClicked>(this);
    hurryButton->SetAction<&ChestDialog::OnHurryClicked>(this);
    numOfCards->object->Parent()->SetActive(false);
    // If the event that has filled the chest is over, the banner names neither its bonus nor the event.
    const ChestBonus bonus = BonusOfEvents(*globalContext);
    bonusBannerText->SetText(bonus.percent > 0 ? Translate("ChestDialog_Bonus", bonus.percent)
                                               : Translate("Standard_Bonus"));
    ribbonText->SetText(textFormat.GetFormattedString(bonus.eventName));
    animator->SetTrigger("Appear");
}

void ChestDialog::Init(const std::string& chestId, ChestOpening opening, ChestCallbacks newCallbacks) {
    Begin(std::move(newCallbacks));
    chestView->Init(*globalContext, opening.spriteName.empty() ? chestId : opening.spriteName);
    const auto command = std::make_shared<OpenChestCommand>();
    command->request.chestId = chestId;
    command->request.isRewardChest = opening.isRewardChest;
    command->request.chestLocation = opening.location;
    CurrencyList price;
    const ChestTemplate* chest = globalContext->Config().GetChestById(chestId);
    if (chest && !opening.isRewardChest) price = ChestActions::PriceOf(*globalContext, *chest, opening.location);
    if (!PayFor(*globalContext, *command, price)) {
        const auto refused = std::make_shared<Answer>();
        refused->problem = "ChestDialog_NotEnoughCurrency";
        refused->isHere = true;
        StartLastingRoutine(ShowContent(refused));
        return;
    }
    const char* channel = opening.isRewardChest                            ? "Reward"
                          : opening.location == ChestLocation::TribeMarket ? "TribeMarket"
                                                                           : "Shop";
    StartLastingRoutine(OpenBoughtChest(Ask(command, channel)));
}

void ChestDialog::Init(const Position& itemPosition, Vec2 cellWorldPosition, ChestCallbacks newCallbacks) {
    Begin(std::move(newCallbacks));
    chestView->object->SetActive(false);
    const auto command = std::make_shared<OpenChestCommand>();
    command->request.isRewardChest = true;
    command->request.itemPosition = itemPosition.Clone();
    StartLastingRoutine(OpenBoardChest(Ask(command, "ChestFlurry"), cellWorldPosition));
}

void ChestDialog::Init(std::shared_ptr<Answer> lateAnswer, Action whenOver) {
    Begin({.onChestProcessFinished = std::move(whenOver)});
    chestView->Init(*globalContext, lateAnswer->chestId);
    StartLastingRoutine(OpenBoughtChest(std::move(lateAnswer)));
}

// The chest opens whenever the answer comes. Until then it stays paid: the server knows what is in it.
auto ChestDialog::Ask(std::shared_ptr<OpenChestCommand> command, const char* channel) -> std::shared_ptr<Answer> {
    // The server must know which cells are free: a crate may come with the answer.
    globalContext->mergeItemService->SendMoveOrGenerateMergeItemsAudit();
    const auto answer = std::make_shared<Answer>();
    const auto answered = [context = globalContext.get(), dialog = Ref(this), asked = command.get(), answer, channel,
                           opened = callbacks.onOpenChest](const RespOpenChest& response) {
        if (!dialog) answer->isLate = true;  // the connection was lost, and all screens were closed
        answer->isHere = true;
        answer->chestId = response.chestId;
        if (response.chestUnlockResult == ChestUnlockResult::NoError && !response.currencies.empty()) {
            context->analyticsHelper->LogGainChest(channel, answer->chestId, 1);
            answer->content = ChestActions::Receive(*context, asked->request, response);
            opened();
            return ShowLate(*context, answer);
        }
        GiveBack(*context, *asked);
        answer->problem = response.chestUnlockResult == ChestUnlockResult::NotEnoughCurrency
                              ? "ChestDialog_NotEnoughCurrency"
                              : "ChestDialog_InvalidOpening";
        ShowLate(*context, answer);
    };
    const Action unanswered(globalContext.get(), [answer, asked = command.get()] {
        answer->isHere = true;
        answer->isLate = !asked->IsOver();  // a request that is over was refused; any other is still answered
        answer->problem = answer->isLate ? "ChestDialog_OpensLater" : "ChestDialog_InvalidOpening";
    });
    AskServer(*globalContext, command, {globalContext.get(), answered}, unanswered);
    return answer;
}
void ChestDialog::ShowLate(GlobalContext& context, std::shared_ptr<Answer> answer) {
    if (!answer->isLate) return;
    const auto open = [&context, answer](const Action& whenOver) {
        context.rootUI->StartRoutine(OpenLate(&context, answer, whenOver));
    };
    context.dialogQueue->AddPopupToQueue({&context, open});
}
Routine ChestDialog::OpenLate(Ref<GlobalContext> context, std::shared_ptr<Answer> answer, Action whenOver) {
    while (context->rootUI->GetDialog<ChestDialog>()) co_await NextFrame{};  // the player is opening another chest
    context->rootUI->Open<ChestDialog>(answer, whenOver);
}

Routine ChestDialog::AwaitAnswer(std::shared_ptr<Answer> answer) {
    constexpr double kUnnoticed = 1;  // seconds
    const double start = Routines::Now();
    while (!answer->isHere) {
        if (Routines::Now() - start > kUnnoticed) waitingIndicator->SetActive(true);
        co_await NextFrame{};
    }
    waitingIndicator->SetActive(false);
}

Routine ChestDialog::OpenBoughtChest(std::shared_ptr<Answer> answer) {
    Sounds::Play(activateAudio);
    chestView->Appear(false);
    co_await AwaitAnswer(answer);
    co_await ShowContent(answer);
}

Routine ChestDialog::OpenBoardChest(std::shared_ptr<Answer> answer, Vec2 cellWorldPosition) {
    co_await AwaitAnswer(answer);
    if (answer->content) {
        chestView->object->SetActive(true);
        chestView->Init(*globalContext, answer->chestId);
        Sounds::Play(activateAudio);
        chestView->Appear(true);
        const Vec2 place = chestPositionAnimator->object->GetPlacement().position;
        chestPositionAnimator->SetPosition(cellWorldPosition);
        chestPositionAnimator->AnimatePosition(place, {}, true);
        while (chestPositionAnimator->IsAnimating()) co_await NextFrame{};
    }
    co_await ShowContent(answer);
}

// ---- What was in it

Routine ChestDialog::ShowContent(std::shared_ptr<Answer> answer) {
    if (!answer->content) {
        globalContext->rootUI->Say(Translate(answer->problem), Assured(Action::To<&ChestDialog::CloseImmediate>(this)));
        co_return;
    }
    newGainedCardIds = answer->content->newCards;
    if (!answer->content->bonus.empty()) {
        bonusBannerText->object->Parent()->SetActive(true);
        animator->SetTrigger("ShowBonusRewardBanner");
    }
    co_await Deal(answer->content->dealt);
    co_await WaitForFinishButton();
    if (!answer->content->bonus.empty()) {
        constexpr float kFade = .2f;
        Tweens::Alpha(*cardSlotRowParent, 0, kFade);
        co_await Wait{kFade};
        for (const auto& row : std::exchange(rows, {})) row->object->Destroy();
        newGainedCards.clear();
        Tweens::Alpha(*cardSlotRowParent, 1, 0);
        co_await Deal(answer->content->bonus);
        co_await WaitForFinishButton();
    }
    chestView->Disappear();
    animator->SetTrigger("Disappear");
    closing = true;  // what it has brought flies to the balances below
    // A complete set shows at once: the screen below would flash up between the two.
    if (answer->content->completed.sets.empty()) co_await Wait{animator->LengthOf("Disappear")};
    co_await Celebrate(answer);
    co_await BringCrates(answer->content->crates);
    CloseImmediate();
}

Routine ChestDialog::WaitForFinishButton() {
    while (!finishClicked) co_await NextFrame{};
    finishClicked = false;
}
void ChestDialog::OnFinishClicked() {
    finishButton->object->SetActive(false);
    finishClicked = true;
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) main->RefreshNotifications();
}

std::vector<Ref<Object>> ChestDialog::CreateCardSlots(int count) {
    std::vector<Ref<Object>> slots;
    for (int left = count; left > 0; left -= MaxNumOfColumns) {
        rows.push_back(rowTemplate.Instantiate(cardSlotRowParent.get()));
        const auto& places = rows.back()->InstantiateCardRevealSlots(std::min(left, MaxNumOfColumns));
        slots.insert(slots.end(), places.begin(), places.end());
    }
    return slots;
}

Routine ChestDialog::Deal(CurrencyList cards) {
    const Object* prefab = globalContext->prefabPool->LoadPrefab(GameConfigConstants::CardRevealAnimatorPath);
    const std::vector<Ref<Object>> slots = CreateCardSlots(static_cast<int>(cards.size()));
    numOfCards->object->Parent()->SetActive(true);
    hurryButton->SetInteractable(true);
    numOfCards->SetText(std::to_string(cards.size()));
    while (!chestView->IsReadyToOpen()) co_await NextFrame{};
    chestView->Open();
    co_await Wait{Pause()};

    for (size_t i = 0; i < cards.size(); ++i) {
        numOfCards->SetText(std::to_string(cards.size() - i - 1));
        if (i + 1 == cards.size()) numOfCards->object->Parent()->SetActive(false);
        const CurrencyTemplate* card = globalContext->Config().GetCurrencyById(cards[i].currencyTemplateId);
        if (!card) {
            GameLogger::Log("No Currency Template for chest reward: " + cards[i].currencyTemplateId);
            continue;
        }
        Ref<CardRevealAnimator> dealt = Instantiate<CardRevealAnimator>(*prefab, cardRevealAnimatorParent.get());
        dealt->InitDependencies(*globalContext);
        dealt->SetReward(*card, cards[i].amount);
        const bool isNew = newGainedCardIds.erase(card->id.str()) > 0;
        if (isNew) newGainedCards.push_back(dealt);
        Sounds::Play(cardAppearedAudio);
        ++movingCards;
        const Action arrived(this, [this, dealt, isNew] {
            --movingCards;
            if (!isNew) dealt->Reveal({}, {});
        });
        dealt->MoveToTarget(*slots[i], arrived);
        co_await Wait{Pause()};
    }
    while (movingCards > 0) co_await NextFrame{};
    co_await Wait{Pause()};
    ShowNewGainedCards();
    callbacks.onFinishedOpeningCards();
}

// All at once, with the sound of the best.
void ChestDialog::ShowNewGainedCards() {
    if (newGainedCards.empty()) return AllowToFinish();
    std::ranges::stable_sort(newGainedCards, {}, [](const auto& card) { return card->Stars(); });
    for (const auto& card : newGainedCards) {
        const bool isBest = card == newGainedCards.back();
        card->Reveal(Action::To<&CardRevealAnimator::ShowNewCardCollectAnimation>(card.get()),
                     isBest ? Action::To<&ChestDialog::AllowToFinish>(this) : Action(), isBest);
    }
}
void ChestDialog::AllowToFinish() {
    hurryButton->SetInteractable(false);
    finishButton->object->SetActive(true);
}

// ---- Afterwards

Routine ChestDialog::Celebrate(std::shared_ptr<Answer> answer) {
    if (!answer->content->completed.sets.empty()) {
        ::Answer<bool> seen;
        globalContext->rootUI->Open<CardSetCompleteDialog>(answer->content->completed, AssuredAnswer(seen));
        co_await seen;
    }
    const HeldBack& heldBack = answer->content->heldBack;
    const bool isSeen = heldBack.IsForgotten(*globalContext->playerCurrencyService);  // a new login has shown them
    heldBack.LetGo();
    MainDialog* main = isSeen ? nullptr : globalContext->rootUI->GetMainDialog();
    for (const CurrencyAmount& gained : answer->content->currencies) {
        if (main) main->AddCurrencyShowParticles(gained, nullptr);
    }
}

// The crates are on the board or beside it already, and the player is taken there to see them, but not out of the
// middle of an event's game.
Routine ChestDialog::BringCrates(protobuf::MessageList<MergeItemTO> crates) {
    const RootUI& rootUI = *globalContext->rootUI;
    const bool isOnWay =
        rootUI.IsTopDialog("MainDialog", this) || rootUI.IsPopupOpen() || rootUI.GetDialog("CollectionDialog");
    if (crates.empty() || !isOnWay) co_return;
    ::Answer<bool> arrived;
    globalContext->rootUI->Open<AttackRaidCrateTransition>(Action::To<&ChestDialog::OnOutOfSight>(this), crates,
                                                           AssuredAnswer(arrived));
    co_await arrived;
}
void ChestDialog::OnOutOfSight() {
    RootUI& rootUI = *globalContext->rootUI;
    object->SetActive(false);
    if (UIPopup* popup = rootUI.GetPopup()) popup->Close();  // the album's trades, say
    rootUI.CloseDialog("CollectionDialog");
    if (MainDialog* main = rootUI.GetMainDialog()) main->SetPageImmediate(MainDialogPageType::Merge);
}

void ChestDialog::OnClosed() {
    std::exchange(callbacks.onChestProcessFinished, {})();
}
