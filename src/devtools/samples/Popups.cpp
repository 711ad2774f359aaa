#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "ui/ConfirmationPopup.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/SimpleDialog.h"
#include "ui/effects/SpecialIcon.h"

LOOK_SAMPLE(SpecialIcon, "UI/AnimatedIcons/SpecialIconAnimator", [](GlobalContext& context, const std::string& path) {
    Instantiate<SpecialIconAnimator>(*Templates::Find(path), &context.rootUI->DialogLayer())
        ->ShowAnimatedIconForTime(*Templates::Find("UI/AnimatedIcons/Shield"), 2);
})
LOOK_SAMPLE(Confirmation, "UI/ConfirmationPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<ConfirmationPopup>("Sail away and leave the tribe for good?", Action(), Action());
})
LOOK_SAMPLE(ConfirmationWithImage, "UI/ConfirmationWithImagePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<ConfirmationWithImagePopup>("You need more gems for a golden spin.", "OK", Action())
        ->SetImage("CommonUI", "gem");
})
LOOK_SAMPLE(ConfirmationWithImageDescription, "UI/ConfirmationWithImageDescriptionPopup",
            [](GlobalContext& context, const std::string&) {
                auto* popup =
                    context.rootUI->Open<ConfirmationWithImageDescriptionPopup>("Use a lamp now?", Action(), Action());
                popup->SetImage("CommonUI", "egg_hint");
                popup->SetDescription("It shows which eggs are empty, for this round.");
            })
LOOK_SAMPLE(SpecialConfirmation, "UI/SpecialConfirmationPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<SpecialConfirmationPopup>("Do you want to leave the Night Owls?",
                                                   "You can join 3 tribes a day.", "Leave", "Not now", "Leave",
                                                   Action(), Action());
})
LOOK_SAMPLE(ScreenTransition, "UI/ScreenTransitionDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->ShowScreenTransition()->Init({}, {}); })
LOOK_SAMPLE(LongScreenTransition, "UI/ScreenTransitionDelayDialog",
            [](GlobalContext& context, const std::string& path) {
                context.rootUI->ShowDialog<ScreenTransitionDialog>(path)->Init({}, {});
            })
LOOK_SAMPLE(Message, "Samples/Gallery/Message", [](GlobalContext& context, const std::string& path) {
    context.rootUI->OpenFrom<SimpleDialog>(path, "Land ahoy!", "The lighthouse shows the way to what is new.");
})
