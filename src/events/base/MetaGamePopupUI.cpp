#include "events/base/MetaGamePopupUI.h"

#include "app/GlobalContext.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(MetaGamePopupUI, endTimeDisplay, metaGameMarkerProgressBar)

void MetaGamePopupUI::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    if (!metaGameMarkerProgressBar) return;
    metaGameMarkerProgressBar.get()->InitDependencies(context);
    metaGameMarkerProgressBar.get()->object->SetActive(false);
}
void MetaGamePopupUI::Init(const MetaGameTemplate& event, Action whenOver) {
    endTimeDisplay->Init(EndOfRun(*globalContext, event), *globalContext);
    endTimeDisplay->onTimeEnded.Set(std::move(whenOver));
}

void MetaGamePopupUI::ShowProgressBar(const MetaGameTemplate& event, std::string_view currencyId,
                                      const MetaGame::Levels& rewards, RewardMarkerProgressBarMode mode) {
    MetaGameRewardMarkerProgressBar* bar = metaGameMarkerProgressBar.get();
    if (!bar) return;
    bar->object->SetActive(true);
    bar->Init(event, currencyId, rewards, mode);
}
void MetaGamePopupUI::FollowBalance() {
    if (metaGameMarkerProgressBar) metaGameMarkerProgressBar.get()->FollowBalance();
}
