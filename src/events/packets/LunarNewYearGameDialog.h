// The game of the red packets: they are dealt, the player opens one after the other, and the empty one ends the game.
#pragma once

#include "engine/sound/Sounds.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/packets/PacketActions.h"
#include "events/screens/EventDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CurrencyDisplay;
class GraphicChanger;
class PrizeRow;

class LunarNewYearPacketUI final : public Component {
    UI_COMPONENT(LunarNewYearPacketUI, Component)
public:
    void Init(GlobalContext& context, Action whenSelected);  // closed
    void PlayDeal();
    // Without rewards it is the empty packet. Packets that the player has not opened are shown pale and at once.
    void ShowPacketResult(const CurrencyList& rewards, bool byPlayer);

private:
    Ref<CustomButton> selectButton;
    Ref<Object> closedLook, openLook, loser;
    Ref<CurrencyDisplay> rewardDisplay;
    Ref<Group> look;
    Ref<SimpleAnimation> moves;
};

class LunarNewYearGameDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(LunarNewYearGameDialog, EventDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/LunarNewYear/LunarNewYearMetaGameDialog";

    void Init(const PacketActions::Game& game, Action whenClosed);
    void Play();  // for a ticket, or for what replaces it; a game that runs already goes on
    void InitDependencies(GlobalContext& context) override;
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    void OnEventOver() override { RefreshBalances(); }

private:
    void ShowGame();  // as the record has it: dealt anew, or in the middle of one
    void ShowPlayButtons();
    void SetPlayable(bool canBePaid);
    void RefreshBalances();
    void RefreshTray(const MetaGameProgress& progress);
    void PlayWithTicket() { Start(false); }
    void PlayWithGems();
    void Start(bool withAlternative);
    void OnPacketSelected(int32_t position);
    Routine Deal();
    Routine ShowOpened(int32_t position, PacketActions::Opened opened);

    std::vector<Ref<LunarNewYearPacketUI>> packets;
    Ref<GraphicChanger> playingChanger;  // active: a game runs
    Ref<PrizeRow> winningsRow;
    Ref<Text> picksLeftText;
    Ref<CustomButton> ticketButton, alternativeButton;
    Ref<Image> ticketImage, alternativeImage;  // what they cost
    Ref<CurrencyDisplay> ticketDisplay, gemDisplay;
    Sound loseAudio, cardMoveAudio, rewardAudio;

    ScrollItemManager<LunarNewYearPacketUI> shownPackets;
    Shared<PacketActions::Game> event;  // a copy: logins replace the configuration
    bool waitingForPick = false;
};

// Announces the event, and starts its first game.
class LunarNewYearMetaGamePopup final : public BaseMetaGamePopup {
    UI_COMPONENT(LunarNewYearMetaGamePopup, BaseMetaGamePopup)
public:
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    void OnInit() override;

private:
    void ShowPrice();
    void OnPlayClicked();

    Ref<Object> ticketsAvailableObject;
    Ref<Text> numTicketsText;
    Ref<CustomButton> playButton;
    Ref<Image> playButtonImage;
};
