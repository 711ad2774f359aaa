// The game server's side of the commands: a function for each request type, in a file for each subject, which
// registers itself:
//
//     static Shared<RespSpin> AnswerSpin(const ReqSpin& request, OfflineGame& game) { ... }
//     OFFLINE_ANSWER(Spin, AnswerSpin)
//
// These functions know no screen, scene or connection: the offline game asks them, and so does the test server behind
// a socket. They read and change the player's record as the server would, and throw RequestRefused where it would
// refuse.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <typeindex>

#include "codec/Codec.h"
#include "model/Effects.h"
#include "schema/config.h"
#include "schema/forward/model_types.h"
#include "schema/player.h"
#include "schema/request_types.h"

class RequestRefused : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The answer that says nothing but why not:  return Refused(PlayPickMetaStatus::NoGameInProgress);
template <class Status>
class Refused {
public:
    explicit Refused(Status why) : why(why) {}
    template <class Resp>
    operator Shared<Resp>() const {
        Shared<Resp> response = protobuf::Make<Resp>();
        response->status = why;
        return response;
    }

private:
    const Status why;
};

// What the server remembers of a player beside the record: a plain struct for each subject, made when first asked for.
class OfflineMemory {
public:
    template <class T>
    T& Of() {
        std::shared_ptr<void>& known = subjects[typeid(T)];
        if (!known) known = std::make_shared<T>();
        return *static_cast<T*>(known.get());
    }

    // The part that must outlast the program: LastingServerMemory.
    std::string Store();
    void Restore(std::string_view bytes);

private:
    std::map<std::type_index, std::shared_ptr<void>> subjects;
};

using RecordChange = std::function<void(PlayerTO&)>;

struct OfflineGame {
    const GameConfig& config;
    PlayerTO& player;
    OfflineMemory& memory;
    int64_t nowMs;  // when the player did it or asked for it, however late that is heard
    // True: `player` is the client's own record, which already has what the client does by itself before it asks or
    // tells. False: it is a server's record, which then follows.
    bool isClientsRecord = true;
    template <class Change>
    void FollowClient(const Change& change) const {
        if (!isClientsRecord) change();
    }

    RecordNow Record() { return {player, config, nowMs}; }
    const PlayerCoreTO& Core() const { return *std::as_const(player).coreInfo; }
    int32_t LandNumber() const;
    template <class Event>
    const Event* FindEvent(std::string_view id) const {  // null: there is none of that kind
        return dynamic_cast<const Event*>(config.GetMetaGameById(id));
    }
    bool IsRunning(const MetaGameTemplate& event) const;
    MetaGameProgress& ProgressOf(const MetaGameTemplate& event);  // it begins when there is none

    // Notes what the response gives the player. The client adds it to its record when the response has come; the
    // server's record has it at once, so it is not lost when the game ends on the way.
    void Owe(RecordChange change) { owed.push_back(std::move(change)); }
    void Owe(std::function<void(const RecordNow&)> change);  // with the configuration and the time of the answer
    // Changes the event's progress and gives what that has won. The event's end settles the game as the client knows
    // it, so after that nothing of it is owed.
    void Owe(const MetaGameTemplate& event, std::function<void(MetaGameProgress&)> change,
             const CurrencyList& won = {});
    void Owe(const CurrencyList& currencies);  // cards too; new ones bring stars
    void Owe(const protobuf::MessageList<MergeItemTO>& crates);
    void Owe(const MetaGameProgress& progress);  // in place of what the record has of that event, while it runs

    // Takes a price that the client has paid before it asked. False: the player cannot pay, and nothing has changed. An
    // answer that takes no price is a refusal: the client then gets it back.
    [[nodiscard]] bool TakePrice(const CurrencyList& price);
    void Count(StatType type, int64_t amount = 1);  // what awards and profiles go by
    void CountCoins(const CurrencyList& won);       // wherever they come from; coins that are owed are counted already

    std::vector<RecordChange> owed;
    std::vector<protobuf::Str> answered;  // the notifications that the client has now dealt with
    bool isPaid = false;
};

// The response's bytes; none when nobody answers that type.
std::optional<std::string> AnswerRequest(GameRequestType type, std::string_view request, OfflineGame& game);

using OfflineAnswer = std::function<std::string(std::string_view request, OfflineGame& game)>;
bool RegisterOfflineAnswer(GameRequestType type, OfflineAnswer answer);

template <class Req, class Resp>
bool RegisterOfflineAnswer(GameRequestType type, Shared<Resp> (*answer)(const Req&, OfflineGame&)) {
    return RegisterOfflineAnswer(type, [answer](std::string_view request, OfflineGame& game) {
        return protobuf::MessageWriter::ToBytes(*answer(*protobuf::MessageReader::Read<Req>(request), game));
    });
}

#define OFFLINE_ANSWER(Type, Function) \
    [[maybe_unused]] static const bool answers##Type = RegisterOfflineAnswer(GameRequestType::Type, Function);
