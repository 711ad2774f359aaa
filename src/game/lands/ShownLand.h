// A land as a screen shows it: which one, how far it is built, and whose it is. The player's own progress is read from
// the record each time, as a login replaces that; configuration may change meanwhile, too.
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "schema/land_progress.h"
#include "schema/lands.h"

class ShownLand {
public:
    ShownLand() = default;
    ShownLand(GlobalContext& context, Shared<LandProgressTO> progress, std::string ownerPlayerId);
    // One that belongs to an event: what the player has bought stands, and has one level.
    static ShownLand OfEvent(GlobalContext& context, Shared<LandTemplate> land);

    bool IsOwn() const;
    bool IsOfEvent() const { return land && !land->specialLandMetaGameId.empty(); }
    bool IsCompleted() const;
    const Shared<LandTemplate>& Template() const { return land; }  // empty: the configuration has none of that number
    const LandTemplate& Land() const { return *land; }
    const LandProgressTO& Progress() const;
    const LandFeatureProgressTO* ProgressOf(const LandFeatureTemplate& feature) const;  // null: nobody has begun it
    const std::string& OwnerPlayerId() const { return ownerPlayerId; }
    GlobalContext& Context() const { return *globalContext; }

private:
    Ref<GlobalContext> globalContext;
    Shared<LandTemplate> land;
    Shared<LandProgressTO> progress;
    std::string ownerPlayerId;  // empty: nobody's, as the player's earlier lands
};
