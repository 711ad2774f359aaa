#include "events/base/EventPopups.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/ServerTime.h"
#include "engine/core/DateUtils.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/rewards.h"

static const LocalMetaGamePopupCooldownData* LastPopup(const MetaGameTemplate& event, const GlobalContext& context) {
    return std::as_const(*context.localPlayerDataStore->localData).metaGamePopupCooldownData.Find(event.id);
}
int64_t EventPopups::LastPopupTime(const MetaGameTemplate& event, const GlobalContext& context) {
    const auto* last = LastPopup(event, context);
    return last ? last->lastTimeShownMs : 0;
}
bool EventPopups::HasShownPopupThisWeek(const MetaGameTemplate& event, const GlobalContext& context) {
    const auto* last = LastPopup(event, context);
    return last && MetaGameService::GetStartTime(*context.player, context.Config(), event,
                                                 context.serverTime->NowMs()) < last->lastTimeShownMs;
}
// Saved at once: a game that is killed must not show it again.
void EventPopups::NotePopup(const MetaGameTemplate& event, const GlobalContext& context) {
    auto& shown = context.localPlayerDataStore->localData->metaGamePopupCooldownData;
    shown.Ensure(event.id, &LocalMetaGamePopupCooldownData::metaGameId).lastTimeShownMs = context.serverTime->NowMs();
    context.localPlayerDataStore->SaveFile();
}
bool EventPopups::IsAutomaticPopupCooldownOver(const MetaGameTemplate& event, const GlobalContext& context) {
    const auto* last = LastPopup(event, context);
    return event.popupCooldownMinutes == 0 || !last ||
           last->lastTimeShownMs + DateUtils::MinutesToMillis(event.popupCooldownMinutes) < context.serverTime->NowMs();
}
bool EventPopups::ShouldAutomaticallyShowMetaPopup(const MetaGameTemplate& event, const GlobalContext& context) {
    const auto& first = context.Config().root->newPlayerConfig->initialMetaGameEventSchedule->durations;
    const bool isOfFirst =
        std::ranges::any_of(first, [&](const MetaGameDuration& slot) { return slot.metaGameId == event.id.view(); });
    return !isOfFirst && !HasShownPopupThisWeek(event, context);
}
