// Reports what players do, in production and stage builds only. It exists once a player has logged in; what may happen
// before is reported by its static operations.
//
//     globalContext->analyticsHelper->LogGainCurrency("Quest", rewards, questId);  // once the record has the rewards
//
// Each event also tells who the player is and how far. Debug builds write the events into their log only.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "config/CurrencyList.h"
#include "schema/currency.h"
#include "schema/forward/config_types.h"
#include "schema/forward/land_requests.h"
#include "schema/forward/model_types.h"
#include "schema/forward/quests.h"
#include "schema/forward/spin.h"
#include "services/EventProperties.h"

class GlobalContext;
class PlayerSurvey;
struct UIEventTrackingAttributes;

// A purchase for real money.
struct StorePurchase {
    std::string storeProductId;
    std::string description;  // of a bundle or an offer; empty: a plain product
    int64_t usdCents = 0;
    bool isOffer = false;      // shown of itself, not chosen in the shop
    std::string purchaseType;  // where the player bought it
    std::string iapType;       // "Product" or "Bundle"

    double Usd() const { return static_cast<double>(usdCents) / 100; }
};

struct ReportedFight {
    enum Target { Revenge, Friend, Random };  // Revenge: also one of those who have attacked this player before
    Target target = Random;
    bool isAttack = false;  // or else a raid
    bool isBlocked = false, hasBragged = false;
};

struct ReportedDefence {
    std::string attackerId;
    int64_t timeMs = 0;
    bool isAttack = false;  // or else a raid
    bool isBlocked = false;
    const CurrencyList* lost = nullptr;  // null: nobody knows
};

class AnalyticsHelper {
public:
    explicit AnalyticsHelper(GlobalContext& context);
    void InitAnalytics() const;  // tells of players who have just come, or have just connected the social network

    std::function<std::string()> selectedItem;  // on the merge board, which sets this when it is there

    void SendEvent(const std::string& name, EventProperties properties = {}) const;
    // Sends the event as it stands, without anything about the player.
    static void SendEventStatic(const GlobalContext& context, const std::string& name,
                                const EventProperties& properties = {});

    static bool IsTaEventTrackingEnable(const GlobalContext& context);  // events
    static bool IsUaEventTrackingEnable(const GlobalContext& context);  // where players come from
    static bool IsEventTrackingEnable(const GlobalContext& context);    // revenue

    // ---- From the first picture to the main screen, when there may be no player yet, and the end
    static void LogLoginPageLoaded(const GlobalContext& context) { SendEventStatic(context, "login_page_loaded"); }
    static void LogLoadingStart(const GlobalContext& context);
    static void LogLoadingComplete(const GlobalContext& context);
    static void LogConfigLoadingStart(const GlobalContext& context);
    static void LogConfigLoadingComplete(const GlobalContext& context);
    static void LogAssetBundleLoadingStart(const GlobalContext& context);
    static void LogAssetBundleLoadingComplete(const GlobalContext& context, int attemptsLeft);
    // An account's first login on this device. The type is "Guest", "Facebook" or "Apple". No guest's whole id: whoever
    // has it can log in with it.
    static void LogSignUpEvent(const GlobalContext& context, const std::string& loginId, const std::string& socialType,
                               const std::string& playerId);
    static void LogIntroEventStatic(const std::string& type, const GlobalContext& context);
    void LogSyncSuccessEvent() const;  // the player is in the game
    void LogShowMainDialog() const;
    void LogLogout(const std::string& funcName) const;  // the player may have only gone to another app

    // ---- The economy. A channel says where currencies come from or go to, the details narrow it down.
    void LogGainCurrency(std::string_view channel, const CurrencyList& rewards, std::string_view detail = {},
                         std::string_view tribeId = {}) const;
    void LogSpendCurrency(std::string_view channel, const CurrencyList& currencies, std::string_view detail = {},
                          std::string_view tribeId = {}, std::string_view detail2 = {}) const;
    void LogRewardReceived(std::string_view rewardType, std::string_view data, const CurrencyList& currencies) const;
    void LogCompleteAchievement(std::string_view achievementId, int32_t progress) const;
    void LogGainChest(std::string_view channel, std::string_view chestId, int32_t openings) const;
    void LogCompleteAlbum(std::string_view channel, const protobuf::MessageList<CompletedCardSetInfo>& sets) const;
    // Reports the rewards as gained, too. Also for the events in which friends help one another.
    void LogClaimMetaGameReward(std::string_view eventId, int32_t rewardNumber, int64_t totalCollectedSymbols,
                                const CurrencyList& rewards) const;
    void LogIAPAttempt(const StorePurchase& purchase) const;
    void LogIAPSuccess(const StorePurchase& purchase, const CurrencyList& rewards) const;  // the rewards also as gained
    void LogWatchedRewardVideo(std::string_view source, bool collected) const;
    void LogWatchedFreePetManaRewardVideo(bool collected) const;
    void LogUseItem(std::string_view itemName, const CurrencyAmount& reward) const;
    void LogSellItem(std::string_view itemName, const CurrencyAmount& reward) const;
    void LogSpecialSuppliesUse(std::string_view name, int32_t amount) const;
    void LogStarLevelUp(int64_t increase) const { SendEvent("star_level_up", {{"increaseLevels", increase}}); }

    // ---- What players do
    void LogSpin(const RespSpin& response, int32_t bet, bool isTutorialSpin,
                 const std::vector<SlotSymbolType>& strip) const;  // of the reels; the prizes also as gained
    void LogLuckyWheel(int64_t coins, bool isPaid) const;
    void LogAttackOrRaid(const ReportedFight& fight, const CurrencyList& won) const;
    static void LogAttackedOrRaidedStatic(const GlobalContext& context, const ReportedDefence& defence);
    void LogBuild(int32_t featureOrder, bool fix, bool landFinished) const;
    void LogMoveLand(int32_t currentLand, int32_t nextLand) const;
    void LogCompleteQuest(const QuestTemplate& quest, const CurrencyList& rewards) const;
    void LogPetLevelUp(std::string_view petId, int32_t level, int32_t nextLevel) const;
    void LogSpawnExtraMergeItem(int32_t itemId, std::string_view groupIdAndLevel) const;
    // Of the first lessons, and of those that come with a feature.
    void LogTutorialStep(int32_t step, std::string_view action) const { SendTutorialStep(step, action, "initial"); }
    void LogPassiveTutorialStep(std::string_view action) const { SendTutorialStep(-1, action, "passive"); }
    void LogMysteryBox(const std::string& type) const { SendEvent("mysterybox_" + type); }
    void LogMysteryBox(GameState prize) const;  // only those that lead to a fight
    void LogEasterHoleSelected(int32_t round, std::string_view result) const;
    void LogEasterGameStarted(CurrencyType paidWith) const;
    void LogMetaGameRevive(std::string_view eventId, CurrencyType paidWith) const;
    void LogMetaGameReviveWithAd(std::string_view eventId) const;
    void LogDealOrNoDealSelectedBox(int32_t box, int64_t amount, int32_t round, std::string_view rewardKey) const;
    void LogDealOrNoDealUseScanButton(int32_t box) const { SendEvent("dond_tip", {{"pickedBox", box}}); }
    void LogDealOrNoDealAcceptOffer(int32_t round, int64_t amount, int32_t playerLevel) const;

    // ---- Friends and tribes
    void LogLinkedAccount() const { SendEvent("account_link"); }  // with the social network
    void LogFriendAction(std::string_view friendId, std::string_view action, std::string_view friendType = {}) const;
    void LogHugEvent(std::string_view friendId, std::string_view action, bool isFacebookFriend) const;
    void LogSocialGift(std::string_view action, std::string_view giftType) const;
    void LogTribeAction(std::string_view action, std::string_view tribeId, std::string_view detail = {}) const;
    void LogTribeLevelUp(std::string_view tribeId, int64_t level, int64_t nextLevel) const;
    void LogTribeWishTreeClaim(std::string_view tribeId, const std::vector<int32_t>& regularLevels,
                               const std::vector<int32_t>& additionalLevels) const;

    // ---- Advertisements: who offers them, and for what
    void LogAdIconShow(std::string_view from, std::string_view detail) const { LogAdEvent("ADIconShow", from, detail); }
    void LogAdIconClick(std::string_view from, std::string_view detail) const {
        LogAdEvent("ADIconClick", from, detail);
    }
    void LogAdViewSuccess(std::string_view from) const { LogAdEvent("ADViewSuccess", from, {}); }
    void LogAdReward(std::string_view from, std::string_view detail) const { LogAdEvent("ADReward", from, detail); }
    void LogAdShowFail(std::string_view step, std::string_view error) const {
        LogAdEvent("ADShowFail", step, {}, error);
    }
    void LogAdInterstitial(std::string_view from) const { LogAdEvent("ADInterstitial", from, {}); }

    // ---- The network and the screens
    void LogReconnectAttempt() const { SendEvent("reconnect"); }
    void LogNetworkPingCheckDelayRegular(int64_t pingMs) const { SendEvent("delay_regular", {{"ping", pingMs}}); }
    // Below 0: it failed; -2: there is no network.
    void LogNetworkPingCheckDelayHappen(int64_t pingMs) const { SendEvent("delay_happen", {{"ping", pingMs}}); }
    void LogOutOfSyncEvent(const std::string& audits) const { SendEvent("out_of_sync", {{"audits", audits}}); }
    void LogUIMergeEvent(const std::string& eventId, const UIEventTrackingAttributes& attributes) const;
    void LogUIButtonPress(const std::string& buttonId, bool interactable,
                          const UIEventTrackingAttributes& attributes) const;
    void LogUIEvent(const std::string& eventId, const std::optional<EventValue>& value = {}) const;
    void LogUINavigationBarPress(MainDialogPageType clicked, MainDialogPageType previous, bool changed) const;
    void LogUIPopupOpen(const std::string& popupId) const { SendEvent("popup_open_" + popupId); }
    void LogUIPopupClosed(const std::string& popupId, int32_t openMs) const;
    void LogUIDialogOpen(const std::string& dialogId) const { SendEvent("dialog_open_" + dialogId); }

    // ---- Surveys: src/analytics/PlayerSurvey.h
    PlayerSurvey& survey() const { return *m_Survey; }
    void SurveyCheckShowButton(bool isMergeTrigger, bool isBuildTrigger) const;  // counts what has happened, too
    void CheckUnlockSurvey() const;
    void SaveLocalStatWhenExit() const;

private:
    static EventProperties AboutPlayer(const GlobalContext& context);  // empty before the login
    static std::string GetSocialType(const GlobalContext& context);
    static int64_t AmountIn(const CurrencyList& currencies, CurrencyType type);
    EventProperties DescribeBoard(const UIEventTrackingAttributes& attributes) const;
    void SendTutorialStep(int32_t step, std::string_view action, std::string_view type) const;
    void LogAdEvent(const char* name, std::string_view from, std::string_view detail,
                    std::string_view error = {}) const;

    GlobalContext& globalContext;
    const std::shared_ptr<PlayerSurvey> m_Survey;
};
