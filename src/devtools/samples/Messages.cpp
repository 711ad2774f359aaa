// Who speaks to the player, and what has opened.
#include "app/LocalisationRepository.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/slot/SlotPopups.h"
#include "tutorial/CharacterConversationDialog.h"
#include "tutorial/IntroDialog.h"
#include "tutorial/TutorialTipsPopup.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"

static void ShowBubble(GlobalContext& context, const std::string& path) {
    auto* bubble = Instantiate<CharacterMessageBubble>(*Templates::Find(path), &context.rootUI->DialogLayer());
    bubble->InitDependencies(context);
    bubble->ShowMessages({context.localisation->GetTranslation("OfflineRewards_Desc"), "And there is more to come."},
                         "quest_builder", {.showBackground = true});
}
LOOK_SAMPLE(MessageBubble, "CharacterMessageBubble", ShowBubble)
LOOK_SAMPLE(NameBubble, "CharacterMessageBubbleWithDefaultText", ShowBubble)
LOOK_SAMPLE(Intro, "Intro/IntroDialog",
            [](GlobalContext& context, const std::string&) { IntroDialog::Show(context, false, {}); })
LOOK_SAMPLE(ShortIntro, "Intro/IntroDialog_Short",
            [](GlobalContext& context, const std::string&) { IntroDialog::Show(context, true, {}); })
LOOK_SAMPLE(GiftingTips, "UI/Tutorial/GiftingTutorialPopup", [](GlobalContext& context, const std::string& path) {
    const std::string title = context.localisation->GetTranslation("Tutorial_GiftingTip_Desc");
    context.rootUI->OpenFrom<TutorialTipsPopup>(path, title, "Tutorial_GiftingTip_");
})
LOOK_SAMPLE(Conversation, "UI/CharacterConversationDialog/CharacterConversationDialog",
            [](GlobalContext& context, const std::string&) {
                const LocalisationRepository& texts = *context.localisation;
                const std::vector<CharacterMessage> said = {
                    {"quest_king", texts.GetFormattedTranslation("NewLand_Any2_1", texts.GetLandName("3"))},
                    {"quest_builder", texts.GetTranslation("NewLand_Any2_2")},
                    {"quest_king", texts.GetTranslation("Standard_WellDone")}};
                context.rootUI->Open<CharacterConversationDialog>(said, Action());
            })
LOOK_SAMPLE(SlotMachineUnlocked, "UI/FeatureUnlockedDialogs/SlotMachineUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                const LocalisationRepository& texts = *context.localisation;
                context.rootUI->OpenFrom<SlotMachineUnlockedDialog>(
                    path, texts.GetTranslation("Standard_NewFeatureUnlocked"),
                    texts.GetTranslation("Tutorial_SlotMachineUnlocked_Message"));
            })
LOOK_SAMPLE(WheelUnlocked, "UI/FeatureUnlockedDialogs/WheelUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                const LocalisationRepository& texts = *context.localisation;
                context.rootUI->OpenFrom<FeatureUnlockedDialog>(path,
                                                                texts.GetTranslation("Standard_NewFeatureUnlocked"),
                                                                texts.GetTranslation("Tutorial_WheelUnlocked_Message"));
            })
