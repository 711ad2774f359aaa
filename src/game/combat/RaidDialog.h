// A raid: by night the player digs on another player's land. The server says once what the raid brings; which digs find
// it is up to the client.
//
//     rootUI->Open<RaidDialog>(bet, &slotPagePortrait, whenComplete)->onCloseTransition.Add(...);
//
// The event comes when the land is out of sight, then the action, when crates that were won have landed on the merge
// board and the rest has been seen. Both come after a raid without an answer, too: then nothing was won. An answer that
// is even later still goes into the record.
#pragma once

#include "app/GlobalContext.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/combat/ActionResultUI.h"
#include "schema/combat_requests.h"
#include "ui/UIDialog.h"
#include "ui/currency/HeldBack.h"

class AdChestScreen;
class LandFeatureIcon;
class LandViewController;
class PetStatusDisplay;
class RaidCounterController;
class RaidLandFeatureIcon;
class UIPositionAnimator;

class RaidDialog final : public GameUIDialog {
    UI_COMPONENT(RaidDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/AttackingPlayers/RaidDialog";

    void InitDependencies(GlobalContext& context) override;
    void Close() override;

    Event<bool> onCloseTransition;  // true: there are crates

    // The portrait flies in from where it was shown, if it was.
    void Init(int multiplier, Object* targetPlayerTransform, Action whenComplete);

private:
    using Spot = Ref<RaidLandFeatureIcon>;

    void ShowTarget(const Object* targetPlayerTransform);
    Routine Raid();
    Routine OpenLand();
    void OnLandFeatureSelected(LandFeatureIcon& spot);

    // ---- The answer
    void SendRaidRequest();
    void ReceiveRaidResult(const RespRaidPlayer& response);
    void OnRequestFailure();

    // ---- What a dig brings
    Routine ShowFind(Spot spot);
    void AddCurrencyWonAndAnimate(int64_t amount, Vec2 place);
    Routine ShowMiss(Vec2 place);
    Routine ShowChest(std::string chestId, Vec2 place);
    Routine ShowAdChest(Vec2 place);  // a chest for a video, in place of nothing; it is offered after the raid
    Routine LetPetsDig();
    Routine ShowLastFind(bool hasWon);

    void ShowResult();
    void ShareOnFacebook();
    Routine OfferAdChest();
    void OnAdChestClosed(bool watched);
    void OnOutOfSight();

    Ref<LandViewController> landViewController;
    Ref<Object> landViewRoot;
    Template<RaidLandFeatureIcon> raidIconTemplate;
    Ref<Animator> animator;
    Ref<FacebookPlayerDisplay> defaultTargetPlayerDisplay, animatedPlayerDisplay;
    Ref<UIPositionAnimator> animatedProfileIcon;
    Ref<Object> profileIconAnimTarget;
    Ref<RaidCounterController> raidCounterController;
    Ref<PetStatusDisplay> raidPetStatusDisplay;
    Ref<Text> currencyWonText, animatedAmountWonText, chestNameText;
    Ref<Object> amountParent;
    Ref<SimpleAnimation> amountAnimation, currencyWonMoves;
    Ref<Particles> coinParticles;
    Ref<CustomButton> raidMissItemButton;
    Ref<UIPositionAnimator> raidMissItem, foundChest;
    Ref<Image> foundChestImage;
    Ref<Object> foundChestRoot, foundChestPlace, chestTexts;
    Ref<Image> chestIcon;
    Ref<AdChestScreen> adChestScreen;
    Ref<RaidDialogResultUI> resultUI;
    Ref<CustomButton> closeButton, shareButton;
    Ref<Object> petParent;
    Sound raidMusic, coinsSound, missSound, chestSound;
    Color nightLight;
    float delayForEachRaid = 1.7f, delayBeforeFinalResult = 1.5f;  // seconds from a find to the next dig or the result

    Action onComplete;
    Shared<PlayerLandInfoTO> target;  // empty: the server has named nobody
    int betMultiplier = 1;
    int maxRaidCount = 0, raidCounter = 0;  // digs
    Spot chosenSpot;
    std::vector<Spot> usedRaidPoints;
    Shared<RespRaidPlayer> resp;  // empty until it comes
    HeldBack winnings;            // until they are shown after the raid
    bool hasSentRequest = false;
    std::vector<int> losingLotIndices;
    size_t currenciesWonCounter = 0;
    int64_t totalAmountWonCounter = 0, currenciesWonFromPets = 0;
    bool showingRaidMissItem = false;
    std::string adChestId;  // beside the one that the server may have given
    bool adWatched = false, bragged = false;
};
