#include "ui/main/GameLogicHandler.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Milliseconds.h"
#include "model/Days.h"
#include "model/EventPurchases.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "net/MoveBatch.h"
#include "schema/ads.h"
#include "schema/board_audits.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"

// ---- Energy, shields, colours

// The server gives what is due in the same moment. First it must hear what the board has spent.
RecordNow GameLogicHandler::AskForFree() {
    globalContext.moveBatch->SendMoveOrGenerateMergeItemsAudit();
    const RecordNow record = PlayersRecord(globalContext);
    const auto sync = std::make_shared<FreeEnergiesSyncCommand>();
    sync->askedMs = record.nowMs;
    sync->onResponse = {&globalContext, [](const Shared<RespFreeEnergiesSync>& response) {
                            GameLogger::Debug("FreeEnergiesSyncCommand resp:", protobuf::ToJson(*response));
                        }};
    globalContext.gameRpcService->ExecuteCmd(sync);
    return record;
}
void GameLogicHandler::AddFreeEnergy() {
    GameLogger::Debug("start to send FreeEnergiesSyncCommand");
    const RecordNow record = AskForFree();
    const int64_t award = TakeFree(CurrencyType::Energy, record);
    TakeFreeIfDue(CurrencyType::Spins, record);
    if (award > 0) globalContext.analyticsHelper->LogGainCurrency("FreeEnergy", ListOf(CurrencyType::Energy, award));
}
int64_t GameLogicHandler::GiveFreeSlotSpins() {
    const Shared<FreeSlotSpinConfig>& free = globalContext.Config().root->freeSlotSpinConfig;
    if (!free) return 0;
    const RecordNow record = AskForFree();
    TakeFree(CurrencyType::Spins, record);
    const int64_t energy = TakeFreeIfDue(CurrencyType::Energy, record);
    if (energy > 0) globalContext.analyticsHelper->LogGainCurrency("FreeEnergy", ListOf(CurrencyType::Energy, energy));
    return record.nowMs + free->minutesBetweenFreeSpinsRewarded * MinuteMS;
}

bool GameLogicHandler::ActivatePeaceShield(std::string_view shieldCurrencyTemplateId) {
    const GameConfig& config = globalContext.Config();
    const RootConfig& root = *config.root;
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const PeaceShieldConfigItem* shield = root.peaceShieldConfig->peaceShieldConfigItems.Find(shieldCurrencyTemplateId);
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    if (!PlayerHelper::IsPeaceShieldUnlocked(core, config) || !shield || shield->peaceShieldUnitHours <= 0 ||
        !balances.HasEnoughCurrency(core, shieldCurrencyTemplateId, 1)) {
        return false;
    }
    const AuditedCurrencies currencies(core.currencies);
    balances.ConsumeCurrency(core.currencies, shieldCurrencyTemplateId, 1);
    const auto change = std::make_shared<ActivatePeaceShieldAuditChange>();
    change->audit.activatedAmount = 1;
    change->audit.currencyTemplateId = shieldCurrencyTemplateId;
    Enact(globalContext, change, currencies);
    globalContext.analyticsHelper->LogUIEvent("activate_peace_shield");
    return true;
}

bool GameLogicHandler::SetMergeGridColors(int32_t colorSetIndex) {
    const PlayerCoreTO& core = *globalContext.player->coreInfo;
    const LandGridColorsSetTemplate* colors = globalContext.Config().landGridColorsSetTemplates.Find(colorSetIndex);
    if (!colors || !PlayerHelper::HasPlayerReachedLevel(core, colors->unlockLevel) ||
        core.landGridColorsSetId == colorSetIndex) {
        return false;
    }
    const auto change = std::make_shared<SaveLandGridColorsSetAuditChange>();
    change->audit.landGridColorsSetId = colorSetIndex;
    Enact(globalContext, change);
    onMergeGridColorsChanged();
    return true;
}

// ---- Bundles

static const char* MessageOf(PurchaseInGameLadderBundleStatus status) {
    switch (status) {
        case PurchaseInGameLadderBundleStatus::MetaGameEnded:
            return "InGameBundle_MetaGameEnded";
        case PurchaseInGameLadderBundleStatus::CompletedStage:
            return "InGameBundle_StageAlreadyComplete";
        case PurchaseInGameLadderBundleStatus::NotReachedStage:
            return "InGameBundle_NotReachedStage";
        case PurchaseInGameLadderBundleStatus::CurrenciesOutOfSync:
            return "InGameBundle_CurrenciesOutOfSync";
        default:
            return "BuyProduct_ValidationFailureMessagePrefix";
    }
}

bool GameLogicHandler::IsBuyingBundle() const {
    return FindAsked(globalContext, GameRequestType::PurchaseInGameLadderBundle) != nullptr;
}
// The price is taken at once, so that nothing else is bought with it; the content comes when the server has agreed.
bool GameLogicHandler::PurchaseInGameCurrencyBundle(const InGameCurrencyBundleProduct& bundle,
                                                    const std::string& ladderMetaGameId, Action onBought,
                                                    Callback<const char*> onRefused) {
    const CurrencyList cost = PlayerCurrencyService::CombineCurrencyLists(bundle.cost, {});
    const auto command = std::make_shared<PurchaseInGameLadderBundleCommand>();
    if (IsBuyingBundle() || !PayFor(globalContext, *command, cost)) return false;

    const BundleProductMatrix* matrix =
        globalContext.Config().GetBundleProductMatrix(bundle.id, globalContext.LandNumber());
    const CurrencyList content =
        matrix ? PlayerCurrencyService::CombineCurrencyLists(matrix->currencies, {}) : CurrencyList();
    const protobuf::List<protobuf::Str> chests = matrix ? matrix->gachaIds : protobuf::List<protobuf::Str>();
    command->request.bundleId = bundle.id;
    command->request.ladderMetaGameId = ladderMetaGameId;
    command->request.currenciesAfter =
        PlayerCurrencyService::CombineCurrencyLists(command->request.currenciesAfter, content);

    const auto answered = [this, id = bundle.id, ladderMetaGameId, cost, content, chests, onBought,
                           onRefused](const RespPurchaseInGameLadderBundle& response) {
        if (response.status != PurchaseInGameLadderBundleStatus::NoError) return onRefused(MessageOf(response.status));
        PlayerTO& player = *globalContext.player;
        globalContext.playerCurrencyService->TopUpCurrency(*player.coreInfo, content);
        RecordEventPurchase(player, globalContext.Config(), {}, ladderMetaGameId, globalContext.serverTime->NowMs());
        PlayerService::AddChests(*player.gameData, chests);
        globalContext.analyticsHelper->LogSpendCurrency("Purchase_InGameBundle", cost, id);
        globalContext.analyticsHelper->LogGainCurrency("Purchase_InGameBundle", content, id);
        onBought();
    };
    const Action unanswered(&globalContext, [onRefused] { onRefused("BuyProduct_ValidationFailureMessagePrefix"); });
    AskServer(globalContext, command, {&globalContext, answered}, unanswered);
    return true;
}
