#include "devtools/SocialMonkey.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/Monkey.h"
#include "devtools/RandomPlay.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Keyboard.h"
#include "game/cards/CardCache.h"
#include "model/PlayerCurrencyService.h"
#include "offline/InventedTribes.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/tribe.h"
#include "start/MockGameRpcService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class SocialMonkey : RandomPlay {
public:
    SocialMonkey(GameRun& run, uint64_t seed, const SocialServer& server) : RandomPlay(run, seed), server(server) {}

    std::string Play(double seconds) {
        constexpr int kVisitsBetweenChecks = 4;
        for (played = 0; played < seconds;) {
            Prepare();
            for (int visit = 0; visit < kVisitsBetweenChecks; ++visit) {
                Visit();
                if (const std::string text = error.Text(); !text.empty()) return Tell(text);
            }
            SetMood(SocialServer::Mood::Well);
            Advance(25);  // late answers have come by now
            if (!GoHome()) return Tell("the main screen does not come back");
            run.Tap("SlotMachine");  // where events begin
            Advance(6);
            if (const std::string wrong = server.check(); !wrong.empty()) return Tell(wrong);
            if (const std::string text = error.Text(); !text.empty()) return Tell(text);
        }
        return {};
    }

private:
    MainDialog* Main() { return run.Context().rootUI->GetMainDialog(); }

    // Something to give, to claim and to spend, and now and then another day.
    void Prepare() {
        constexpr double kNearlyADay = 80'000;
        const GameConfig& config = run.Context().Config();
        const auto& sets = config.GetSortedCardSets();
        spareSet = Below(3);
        const auto& cards = sets[static_cast<size_t>(spareSet)]->currencyTemplateIds;
        spareCard = Below(static_cast<int>(cards.size()));
        const std::string card = cards[static_cast<size_t>(spareCard)].str(), wanted = WantedCard();
        const int64_t nowMs = run.Context().serverTime->NowMs();
        server.give([&](PlayerTO& player) {
            const PlayerCurrencyService balances;
            balances.TopUpCurrency(player.coreInfo->lessUsedCurrencies, card, 2);
            if (!wanted.empty()) balances.TopUpCurrency(player.coreInfo->lessUsedCurrencies, wanted, 2);
            balances.TopUpCurrency(*player.coreInfo, CurrencyType::TribeCoin, 100);
            balances.TopUpCurrency(*player.coreInfo, CurrencyType::Premium, 20);
            if (TribeTO* tribe = player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId)) {
                tribe->tribeWishTreeTO->progressivePoints += 200;
                NoteReachedRewards(*tribe->tribeWishTreeTO, config, nowMs);
            }
        });
        run.Context().cardCache->LoadCardCache(*run.Context().player->coreInfo);
        Note("two of " + card + " " + wanted);
        if (Below(5) > 0) return;
        Note("another day");
        Advance(3);  // until help that has just come is taken in: the news date it by that moment
        run.PlayOn(kNearlyADay);
    }
    const TribeTO* OwnTribe() {
        const PlayerTO& player = run.Context().Player();
        return player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId);
    }
    // A card that somebody in the tribe asks for; empty: nobody asks.
    std::string WantedCard() {
        const TribeTO* tribe = OwnTribe();
        std::vector<std::string> wanted;
        if (!tribe) return {};
        for (const TribeChatTO& chat : tribe->tribeChatList) {
            const bool isOther = chat.fromPlayerId != run.Context().player->playerId && !chat.cardDonated;
            if (isOther && chat.tribeChatType == TribeChatType::CardRequest) {
                wanted.emplace_back(chat.requestedCurrency->currencyTemplateId);
            }
        }
        return wanted.empty() ? "" : OneOf(wanted);
    }

    void SetMood(SocialServer::Mood mood) {
        constexpr const char* kNames[] = {"well", "late", "refuses", "silent"};
        Note(std::string("server ") + kNames[static_cast<size_t>(mood)]);
        server.setMood(mood);
    }

    // ---- Somewhere among others

    void Visit() {
        for (const std::string& field : WaySomewhere()) {
            TapField(field);
            if (Keyboard::Focus()) Type();
            Advance(1.2);
        }
        for (int taps = Below(25); taps > 0; --taps) DoSomething();
        GoHome();
    }

    std::vector<std::string> WaySomewhere() {
        constexpr const char* kMenu = "openMenuButton";
        switch (Below(14)) {
            case 0:
                return {kMenu, "socialGiftsButton"};
            case 1:
                return {kMenu, "friendsButton"};
            case 2:
                return {kMenu, "leaderboardButton"};
            case 3:
                return {kMenu, "leaderboardButton", "playerBoards/toggleButtons#4"};  // what friends have written
            case 4:
                return {kMenu, "newsButton"};
            case 5:  // a card may be sent to a friend, or the tribe asked for it
                return {kMenu,
                        "albumButton",
                        "cardSetButton#" + std::to_string(spareSet + 1),
                        "m_Card/button#" + std::to_string(spareCard + 1),
                        "CardDisplayDialog/sendButton",
                        "SendCardsPopup/sendButton",
                        "MessageCheckBox",
                        "SendCardsPopup/sendButton"};
            case 6:
            case 7:
                return {"SlotMachine", "m_RightIconList/expandButton", "HugsMetaGameButtonUpdater/metaGameButton"};
            case 8:  // its tree or market
                return {"Tribe",
                        Below(2) == 0 ? "playerTribeScreen/toggleButtons#1" : "playerTribeScreen/toggleButtons#3"};
            case 9:  // who is in it, and who may come; or a new one
                if (OwnTribe()) return {"Tribe", "playerTribeInfoButton"};
                return {"Tribe", "createTribeButton", "nameInput", "sloganInput", "CreateTribePopup/createTribeButton"};
            default:
                return {"Tribe", "playerTribeScreen/toggleButtons#2"};
        }
    }

    void TapField(const std::string& field) {
        Note("go to " + field);
        if (const std::string why = run.Tap(field); !why.empty()) Note("  no: " + why);
    }

    void DoSomething() {
        const int what = Below(20);
        if (what == 0) {
            SetMood(static_cast<SocialServer::Mood>(Below(4)));
        } else if (what < 4) {
            const int kind = Below(1000);
            Note("others " + std::to_string(kind));
            server.letOthersAct(kind);
        } else if (what < 9 && Keyboard::Focus()) {
            Type();
        } else {
            TapSomething();
        }
        Advance(Below(4) == 0 ? 2 : 0.4);
    }

    void Type() {
        Note("type");
        Keyboard::Type("Ahoy " + std::to_string(Below(100)));
    }

    // Whether the button gives, takes, asks or answers; others only show something.
    static bool DoesSomething(const Object* button) {
        constexpr std::string_view kDeeds[] = {"accept",  "answer", "ask",    "btnConfirm", "button",  "buy",
                                               "checkIn", "create", "edit",   "promote",    "claim",   "collect",
                                               "confirm", "hug",    "invite", "join",       "Message", "purchase",
                                               "recruit", "reject", "select", "send"};
        return std::ranges::any_of(kDeeds, [&](std::string_view deed) { return button->name.starts_with(deed); });
    }

    // Taps a button of the page, or of what lies above it, that does not lead elsewhere.
    void TapSomething() {
        if (!Main()) return;  // a new login is under way
        std::vector<Object*> buttons = Buttons();
        std::erase_if(buttons, [&](const Object* button) {
            const MainDialogPage* page = Main()->GetCurrentPage();
            return button->IsBelow(*Main()->object) && !(page && button->IsBelow(*page->object));
        });
        if (Main()->CurrentPageType() != MainDialogPageType::Tribe) {
            std::erase_if(buttons, [&](const Object* button) { return button->IsBelow(*Main()->object); });
        }
        if (Below(3) > 0 && std::ranges::any_of(buttons, DoesSomething))
            std::erase_if(buttons, std::not_fn(DoesSomething));
        if (buttons.empty()) return;
        Tap(*OneOf(buttons), Below(6) == 0 ? 2 : 1);
    }

    const SocialServer server;
    int spareSet = 0, spareCard = 0;  // of which the player has two
};

}  // namespace

Shared<SentNotification> SomebodyActs(OfflineGame& game, int what) {
    constexpr FriendMessageType kMessages[] = {FriendMessageType::FriendRequest,  // others answer what the player does
                                               FriendMessageType::MetaGameTokenRequest};
    constexpr TribeMessageType kTribe[] = {TribeMessageType::ApplyRequest, TribeMessageType::ChatCardDonate,
                                           TribeMessageType::RecruitMember};
    const auto oneOf = [what](const auto& all) { return all[static_cast<size_t>(what / 6) % std::size(all)]; };
    switch (what % 6) {
        case 0:
            return GenerateSocialGiftNotification(game, true);
        case 1:
            return GenerateSocialGiftNotification(game, false);
        case 2:
            return GenerateFriendMessageNotification(game, oneOf(kMessages));
        case 3:
            return GenerateFriendChatNotification(game, what % 12 == 3);
        case 4:
            return GenerateTribeChatNotification(game, 0);
        default:
            return GenerateTribeNotification(game, oneOf(kTribe));
    }
}

std::string LetMonkeySocialise(GameRun& run, uint64_t seed, double seconds, const SocialServer& server) {
    return SocialMonkey(run, seed, server).Play(seconds);
}

std::string LetMonkeySocialise(GameRun& run, uint64_t seed, double seconds) {
    if (!LogIn(run)) return "the login does not end";
    const auto mock = [&run]() -> MockGameRpcService& {
        return dynamic_cast<MockGameRpcService&>(*run.Context().gameRpcService);
    };
    bool wasSilent = false;
    const SocialServer server{
        .setMood =
            [&](SocialServer::Mood mood) {
                using Mood = SocialServer::Mood;
                mock().trouble = {.responseSeconds = mood == Mood::Late ? 8. : 1.,
                                  .refuses = mood == Mood::Refuses,
                                  .isSilent = mood == Mood::Silent};
                wasSilent |= mood == Mood::Silent;
            },
        .letOthersAct = [&](int what) { mock().Tell([what](OfflineGame& game) { return SomebodyActs(game, what); }); },
        .give =
            [&](const auto& change) {
                change(*run.Context().player);
                mock().SaveSoon();
            },
        // Requests that were never answered have changed the server's record all the same; a new login brings it.
        .check = [&]() -> std::string {
            if (std::exchange(wasSilent, false)) {
                run.Restart();
                if (!LogIn(run)) return "no login after a restart";
            }
            run.Advance(2);
            return LostBalances(run);
        }};
    return LetMonkeySocialise(run, seed, seconds, server);
}
