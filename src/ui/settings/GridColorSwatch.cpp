#include "ui/settings/GridColorSwatch.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "model/PlayerHelper.h"
#include "schema/lands.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(GridColorSwatch, colorImage, groundImage, lockedGraphicChanger, unlockLevelText, selectedIndicator, button)

void GridColorSwatch::Init(const LandGridColorsSetTemplate& set, const GlobalContext& context, Callback<int> onChosen) {
    const PlayerCoreTO& core = *context.player->coreInfo;
    const GameConfig& config = context.Config();
    setId = set.id;
    colorImage->SetColor(set.GetDisplayColor(core, config));
    const auto& colors = set.GetColors(core, config);
    Color ground;
    if (colors.size() > 2 && ParseValue(ground, colors[2])) groundImage->SetColor(ground);
    unlockLevelText->SetText(context.localisation->GetFormattedTranslation("Tribe_LevelFormat", set.unlockLevel));
    const bool isLocked = !PlayerHelper::HasPlayerReachedLevel(core, set.unlockLevel);
    lockedGraphicChanger->SetLocked(isLocked);
    button->SetInteractable(!isLocked);
    button->SetAction(Action(this, [this, onChosen = std::move(onChosen)] { onChosen(setId); }));
}
void GridColorSwatch::ShowAsSelectedColor(bool selected) {
    selectedIndicator->SetActive(selected);
}
