// The fox is awake: the player can go on and keep the prizes, for a video or gems, begin a new game, or give up.
#pragma once

#include "events/boxes/EasterBunnyGame.h"
#include "ui/UIDialog.h"

class CustomButton;
class Image;
class PrizeRow;
class Text;

class EasterBunnyLoseDialog final : public GameUIDialog {
    UI_COMPONENT(EasterBunnyLoseDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/EasterBunnyLoseDialog";

    struct Choices {
        Action onContinued, onNewGame, onGivenUp;
    };

    std::string GetDialogID() const override { return "EasterBunnyLoseDialog"; }
    void InitDependencies(GlobalContext& context) override { globalContext = &context; }
    void Init(const EasterBunnyMetaGameTemplate& event, Choices newChoices);
    void OnClosed() override;

private:
    void SetInteractable(bool canChoose);
    bool IsVideoOffered() const { return !hadNoVideo && game->IsVideoOffered(); }
    void ShowPriceToContinue();
    void Continue();
    void ContinueBy(bool video);
    void GiveUp(bool forNewGame);

    Ref<Text> titleText, additionalTitleText, encourageText;
    Ref<PrizeRow> winnings;
    Ref<Image> costIcon, newGameImage;
    Ref<CustomButton> continueButton, newGameButton, giveUpButton;

    Ref<GlobalContext> globalContext;
    std::optional<EasterBunnyGame> game;
    Shared<EasterBunnyMetaGameTemplate> event;
    Choices choices;
    Action closeAction;
    bool hadNoVideo = false;  // then going on costs its price at once
};
