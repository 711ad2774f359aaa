// From a complete land to the next one: the server's answer, the way there, what it brings, and who speaks there.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/land_requests.h"

class GlobalContext;
class LandViewPage;
class MainDialog;
class WorldMapDialog;

class LandMove final : public Component {
    UI_COMPONENT(LandMove, Component)
public:
    void Init(GlobalContext& context, MainDialog& dialog, LandViewPage& page);
    void TryGoToNewLand();

private:
    void OnNewLandReceived(const RespMoveLand& brought);
    void OnNewLandFailed();
    void TravelToNewLand(Action whenCovered, Action whenThere);
    Routine ShowWhatItBrings(Shared<RespMoveLand> brought);
    Routine ShowNewPets(std::vector<std::string> pets);
    void ShowNewLandMessages(Action whenOver);
    void DownloadAssetsIfRequired();

    Ref<GlobalContext> globalContext;
    Ref<MainDialog> mainDialog;
    Ref<LandViewPage> landPage;
    Ref<WorldMapDialog> journey;  // whose end the server has not granted yet
};
