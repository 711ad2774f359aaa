// The rules that change the player's record at once, as the server will count it again: building, moving on, energy,
// shields, bundles, tribes. Each checks everything, then changes, then tells the server; a refusal has changed nothing.
//
//     switch (globalContext->gameLogicHandler->UpgradeLand(landNumber, feature.featureOrder).status) { ... }
//
// They work on the context's player and stand beside their features: in game/lands, tribes and here.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "codec/Containers.h"
#include "engine/core/Callback.h"
#include "schema/forward.h"

class GlobalContext;

enum class UpgradeLandResultStatus {
    NoError,
    NotEnoughCurrency,
    LandFeatureNotFound,
    AlreadyFullyUpgraded,
    LandFeatureDestroyed,
};
struct UpgradeLandResult {
    UpgradeLandResultStatus status;
    bool landCompleted = false;
};

enum class FixLandFeatureResultStatus { NoError, NotEnoughCurrency, LandFeatureNotFound, NotDestroyed };
struct FixLandFeatureResult {
    FixLandFeatureResultStatus status;
    bool landCompleted = false;
    std::vector<std::string> usedPets = {};  // their ids
};

// What a build button does about the outcome. Others than these need no answer: the button was out of date.
struct BuildCallbacks {
    Callback<const std::string& /*featureId*/, bool /*landCompleted*/> onUpgraded;
    Callback<const std::string& /*featureId*/, const FixLandFeatureResult&> onFixed;
    Action onFailedWithNotEnoughCurrency;
    Action onFixOfferAdWatched = {};  // the next repair costs less now
};

// Of a building's next level, or of its repair.
struct BuildPrice {
    int64_t amount = 0;        // coins
    int64_t undiscounted = 0;  // more than that when pets or a token help
};

class GameLogicHandler {
public:
    explicit GameLogicHandler(GlobalContext& context) : globalContext(context) {}

    // ---- Building, for coins. Each step brings stars, and with them covered items of the merge board come free.
    void UpgradeFeature(const LandFeatureTemplate& feature, const BuildCallbacks& callbacks);  // or repairs it
    [[nodiscard]] UpgradeLandResult UpgradeLand(int32_t landNumber, int32_t landFeatureOrder);
    [[nodiscard]] FixLandFeatureResult FixLandFeature(int32_t landNumber, int32_t landFeatureOrder, bool useDiscount);
    void FixLandFeature(const LandFeatureTemplate& feature, const BuildCallbacks& callbacks);
    BuildPrice PriceOfNextStep(const LandFeatureTemplate& feature) const;
    bool EnoughCoinsToUpgradeLandFeature(int32_t landFeatureOrder) const;  // or to repair it
    int NumLandUpgradesPlayerCanAfford() const;                            // each by itself, not one after the other
    int NumSpecialLandUpgradesPlayerCanAfford(const SpecialLandMetaGameTemplate& specialLand) const;
    void UpdatePlayerMergeItems();  // after other gains of stars

    // ---- The next land. False: the land is not complete, or it is the last one. The answer has what the land brought;
    // the record has it by then.
    bool GoToNextLandIfComplete(Callback<const LandTemplate& /*nextLand*/, const RespMoveLand&> onLandChanged,
                                Action onLandChangedFailed);
    void ClaimFacebookConnectionReward();

    // ---- Energy, shields, colours
    void AddFreeEnergy();  // when its time has come; the next period begins now
    // A short show follows, and then the callback.
    [[nodiscard]] bool ActivatePeaceShield(std::string_view shieldCurrencyTemplateId, Action onActivatedSuccessfully);
    [[nodiscard]] bool SetMergeGridColors(int32_t colorSetIndex);
    Event<> onMergeGridColorsChanged;

    // ---- Bundles of an event, for game currencies. False: the player cannot pay, or is buying one already; then there
    // is no answer.
    bool PurchaseInGameCurrencyBundle(const InGameCurrencyBundleProduct& bundle, const std::string& ladderMetaGameId,
                                      Callback<bool> onSuccessfulPurchase);

    // ---- Tribes. Who joins is told whether it worked, in every case.
    using Joined = Callback<bool>;
    void JoinTribe(const TribeTO& tribe, Joined onResponded);  // an open one
    void JoinTribeAfterSuccessfulApplication(const std::string& notificationId, const std::string& tribeId,
                                             Joined onResponded);
    void JoinTribeAfterInvite(const std::string& notificationId, const std::string& tribeId, Joined onResponded);
    [[nodiscard]] bool ApplyToJoinTribe(TribeTO& tribe);
    [[nodiscard]] bool RemoveMemberFromTribe(const TribeMemberTO& member);
    [[nodiscard]] bool LeaveTribe();
    bool CanLeaveTribe(const TribeTO& tribe) const;  // a leader only as the last one
    static bool HasMetTribeRewardJoinTime(const TribeTO& tribe, int64_t joinTimeMs, const WishTreeReward& reward);
    bool HasMetTribeRewardRequirements(const WishTreeReward& reward, const TribeTO& tribe, int64_t joinTimeMs) const;

    // A message with a button: the text of a key, a text as it stands, or both.
    void ShowConfirmationPopup(std::string_view messageId, const std::string& rawMessage = {}) const;

private:
    void OfferCheaperFix(const LandFeatureTemplate& feature, const BuildCallbacks& callbacks);
    void PayAndReceive(const protobuf::MessageList<CurrencyAmount>& cost,
                       const protobuf::MessageList<CurrencyAmount>& content);
    void StartWhatBeginsOnLand(const LandTemplate& nextLand, const RespMoveLand& response);
    void MoveToLand(int32_t landBefore, const LandTemplate& nextLand, const RespMoveLand& response);
    void SendJoinTribeCommand(const std::string& tribeId, JoinTribeType joinType, const Joined& onResponded,
                              const std::string& notificationId);
    void JoinWhenWithoutTribe(const std::string& tribeId, JoinTribeType joinType, const Joined& onResponded,
                              const std::string& notificationId);
    bool HasStarsFor(const TribeTO& tribe) const;  // tells the player when not

    GlobalContext& globalContext;
    std::weak_ptr<class BackEndServiceCommand> bundlePurchase;
};
