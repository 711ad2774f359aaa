// Announces over the whole screen that chests hold more, as long as the event runs.
//
//     rootUI->Open<ChestRewardMetaGameDialog>(*event);
#pragma once

#include "app/RichTextFormatter.h"
#include "schema/events.h"
#include "ui/UIDialog.h"

class CustomButton;
class Text;

class ChestRewardMetaGameDialog final : public AnimatedDialog {
    UI_COMPONENT(ChestRewardMetaGameDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/ChestRewardMetaGameDialog";

    void Init(const ChestRewardsMetaGameTemplate& event);
    std::string GetDialogID() const override { return "CardFlurryDialog"; }

protected:
    void OnFrame(float seconds) override;

private:
    RichTextFormatter titleFormatter, descriptionFormatter;
    Ref<CustomButton> confirmButton, closeButton;
    Ref<Text> titleText, subHeading, chestRewardsDescription, betRewardText;
    Optional<Text> endTimeText;

    int64_t endTime = 0;
};
