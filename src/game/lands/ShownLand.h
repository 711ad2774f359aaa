// A land as a screen shows it: which one, how far it is built, and whose it is. The player's own progress is read from
// the record each time, as a login replaces that; configuration may change meanwhile, too.
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "schema/land_progress.h"
#include "schema/lands.h"

struct BuildingState {
    int level = -1;  // nobody has begun it
    bool destroyed = false;
};

class ShownLand {
public:
    ShownLand() = default;
    ShownLand(GlobalContext& context, Shared<LandProgressTO> progress, std::string ownerPlayerId);
    static ShownLand OfPlayer(GlobalContext& context);
    // One that belongs to an event: what the player has bought stands, and has one level.
    static ShownLand OfEvent(GlobalContext& context, Shared<LandTemplate> land);

    bool IsOwn() const;
    bool IsOfEvent() const { return land && !land->specialLandMetaGameId.empty(); }
    bool IsCompleted() const;
    const Shared<LandTemplate>& Template() const { return land; }  // empty: the configuration has none of that number
    const LandTemplate& Land() const { return *land; }
    const LandProgressTO& Progress() const;
    BuildingState StateOf(const LandFeatureTemplate& feature) const;
    const std::string& OwnerPlayerId() const { return ownerPlayerId; }
    GlobalContext& Context() const { return *globalContext; }

private:
    Ref<GlobalContext> globalContext;
    Shared<LandTemplate> land;
    Shared<LandProgressTO> progress;
    std::string ownerPlayerId;  // empty: nobody's, as the player's earlier lands
};

struct ShownBuilding {
    ShownLand land;
    const LandFeatureTemplate* feature = nullptr;  // the land keeps it
    BuildingState State() const { return land.StateOf(*feature); }
};
