// An advert that comes by itself after some occasion, now and then and never twice in a row. Each kind of occasion has
// its own.
//
//     advertAfterBuilding.MayShow(*globalContext, root.chanceInterstitialAfterFeature, "LandFeature");
#pragma once

class GlobalContext;

class OccasionalAdvert {
public:
    void MayShow(const GlobalContext& context, int percent, const char* source);

    // Players who pay see none, nor do those who watch enough videos for a reward.
    static bool IsDue(const GlobalContext& context);

private:
    bool hasJustShown = false;
};
