#include "config/PlayableConfig.h"

#include "codec/Fields.h"
#include "config/ScheduleHelper.h"
#include "schema/board.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/lands.h"
#include "schema/reminders.h"
#include "schema/schedule.h"
#include "schema/slot.h"
#include "schema/tournaments.h"

namespace {

// Calls `look` for every message in it, as deep as it may lie.
template <class Look>
void ForEachMessage(const protobuf::Message& message, const Look& look) {
    look(message);
    protobuf::ForEachField(message.GetClass(), [&](const protobuf::FieldInfo& field) {
        if (!field.element) return;
        protobuf::VisitMember(message, field, [&](const auto& member) {
            using Member = std::decay_t<decltype(member)>;
            if constexpr (std::is_same_v<Member, protobuf::AnyShared>) {
                if (member) ForEachMessage(*member.Get(), look);
            } else if constexpr (std::is_same_v<Member, protobuf::AnyMessageList::Elements>) {
                for (const auto& element : member) ForEachMessage(*element.Get(), look);
            } else if constexpr (requires { member.Entries(); }) {
                for (const auto& entry : member.Entries()) ForEachMessage(*entry.value.Get(), look);
            }
        });
    });
}

std::string WrongDateIn(const Schedule& schedule) {
    for (const auto* date : {&schedule.startTime, &schedule.endTime, &schedule.offStartTime, &schedule.offEndTime}) {
        try {
            if (!date->empty()) ScheduleHelper::ParseDate(*date);
        } catch (const DateError& error) {
            return error.what();
        }
    }
    return {};
}

}  // namespace

std::string WhyNotPlayable(const GameConfig& config) {
    if (!config.root) return "it has no root settings";
    const RootConfig& root = *config.root;
    const Shared<MergeBoardConfig>& board = root.mergeBoardConfig;
    if (!board || board->width < 1 || board->height < 1) return "its board has no cells";
    if (root.reelSymbols.empty()) return "its reels have no symbols";
    for (const auto& symbol : root.reelSymbols) {
        if (!config.slotSymbols.Contains(symbol)) return "its reels show \"" + symbol + "\", which is no symbol";
    }
    if (config.lands.empty()) return "it has no lands";

    std::string wrong;
    ForEachMessage(config, [&](const protobuf::Message& message) {
        if (!wrong.empty()) return;
        if (const auto* schedule = dynamic_cast<const Schedule*>(&message)) wrong = WrongDateIn(*schedule);
    });
    return wrong;
}

void LimitCounts(GameConfig& config) {
    const auto limit = [](auto& count, int32_t most) {
        if (count > most) count = most;
    };
    if (config.root && config.root->petsConfig) limit(config.root->petsConfig->maxActivePets, 20);
    for (NotificationSchedule& reminders : config.notificationSchedules) {
        limit(reminders.numberOfNotificationsToQueueAtOnce, 64);
    }
    for (MetaGameTemplate& event : config.metaGames) {
        if (auto* packets = dynamic_cast<PickShufflePacketMetaGameTemplate*>(&event)) {
            limit(packets->amountOfPacket, 50);
        } else if (auto* jigsaw = dynamic_cast<JigsawLottoTournamentMetaGameTemplate*>(&event)) {
            limit(jigsaw->width, 30);
            limit(jigsaw->height, 30);
        } else if (auto* bingo = dynamic_cast<BingoTournamentMetaGameTemplate*>(&event)) {
            limit(bingo->currencyAmountRequiredToCallBingo, 10'000);
        } else if (auto* journey = dynamic_cast<PlatformMetaGameTemplate*>(&event)) {
            limit(journey->totalPlatformAmount, 1000);
        }
    }
}
