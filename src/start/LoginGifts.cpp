#include "start/LoginGifts.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "engine/core/Assured.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "tutorial/TutorialSteps.h"
#include "ui/CompensationRewardsPopup.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"

namespace {

constexpr const char* kCompensation = "Compensation";

std::vector<std::string> UnopenedChests(const GlobalContext& context) {
    return PlayerService::CollateUnclaimedChests(*context.player->gameData, context.Config());
}

}  // namespace

void LoginGifts::QueueCompensation(GlobalContext& context, const CurrencyList& rewards, const std::string& title,
                                   const std::string& description) {
    if (rewards.empty() && UnopenedChests(context).empty()) return;
    if (!rewards.empty()) context.analyticsHelper->LogGainCurrency(kCompensation, rewards);
    const HeldBack waiting(*context.playerCurrencyService, rewards);
    const auto open = [&context, rewards, waiting, title, description](const Action& whenClosed) {
        if (rewards.empty() && UnopenedChests(context).empty()) return whenClosed();  // opened already
        // Chests alone are no gift: the player has won or bought them, and was kept from opening them.
        const bool isGift = !rewards.empty();
        const LocalisationRepository& texts = *context.localisation;
        auto* popup = context.rootUI->Open<CompensationRewardsPopup>(
            rewards, isGift ? title : texts.GetTranslation("UnopenedChests_Title"),
            isGift ? description : texts.GetTranslation("UnopenedChests_Desc"));
        if (!popup) return;
        // `whenClosed` runs once all gifts have been seen. The chests leave the record as they open.
        const auto show = [&context, rewards, waiting, whenClosed] {
            const std::vector<std::string> chests = UnopenedChests(context);
            for (const std::string& chest : chests) context.analyticsHelper->LogGainChest(kCompensation, chest, 1);
            ShowRewards(context,
                        {.currencies = rewards, .heldBack = waiting, .gachaIds = chests, .showRewardCard = false},
                        whenClosed);
        };
        popup->AddCloseAction(Assured({&context, show}));
        context.dialogQueue->DropInvitations();
    };
    const auto page = rewards.empty() ? MainDialogPageType::Merge : MainDialogPageType::None;
    context.dialogQueue->AddPopupToQueueForPage({&context, open}, page);
}

// A character says that the gifts were kept for the player, while they fly to the balances. There is nothing to close,
// so this comes after all popups, and goes when the menu opens or the page is turned, where popups may wait.
static Routine WelcomeBack(Ref<GlobalContext> context, CurrencyList rewards, HeldBack waiting) {
    constexpr double kSecondsToRead = 4;
    const Ref main = context->rootUI->GetMainDialog();
    do {
        co_await NextFrame{};
    } while (main && (!TutorialSteps::MayLessonBegin(*context) || context->rootUI->IsDialogOpen("NewsPromptDialog")));
    if (!main) co_return;  // there is a new login, perhaps of somebody else
    const Ref bubble = CharacterMessageBubble::Create(*context, context->rootUI->DialogLayer());
    bubble->object->Get<SubCanvas>()->overrideSorting = false;  // popups lie above it
    bubble->ShowMessage(context->localisation->GetTranslation("OfflineRewards_Desc"), "quest_builder",
                        {.bubblePosition = BubblePosition::SlotMachine},
                        {bubble.get(), [bubble] { bubble->object->Destroy(); }});
    bubble->SetManualCloseEnabled(false);
    ShowRewards(*context, {.currencies = rewards, .heldBack = waiting, .showRewardCard = false});
    const double end = Routines::Now() + kSecondsToRead;
    const MainDialogPageType page = main->CurrentPageType();
    const auto isStaying = [&] { return main && !main->mainMenu().isOpen() && main->CurrentPageType() == page; };
    while (isStaying() && Routines::Now() < end) co_await NextFrame{};
    if (bubble) bubble->HideMessage();
}

void LoginGifts::QueueOfflineRewards(GlobalContext& context, const CurrencyList& rewards) {
    if (rewards.empty()) return;
    context.analyticsHelper->LogGainCurrency("Offline", rewards);
    const HeldBack waiting(*context.playerCurrencyService, rewards);
    const auto greet = [&context, rewards, waiting](const Action& whenClosed) {
        context.coroutineRepository->StartRoutine(WelcomeBack(&context, rewards, waiting));
        whenClosed();
    };
    context.dialogQueue->AddPopupToQueue({context.rootUI->GetMainDialog(), greet});
}
