// The hugs event's button: how many wait for an answer.
#include "app/GlobalContext.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "social/base/FriendMessages.h"
#include "social/base/FriendsService.h"

class HugsMetaGameButtonUpdater final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(HugsMetaGameButtonUpdater, NotificationMetaGameButtonUpdater)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event) override {
        NotificationMetaGameButtonUpdater::Init(context, event);
        context.friendsService->onNewNotification.Add<&HugsMetaGameButtonUpdater::UpdateProgressBar>(this);
    }

protected:
    int64_t NotificationNumber() const override { return FriendMessages::NumHugsToAccept(*globalContext); }
};
UI_TEMPLATE(HugsMetaGameButtonUpdater)
