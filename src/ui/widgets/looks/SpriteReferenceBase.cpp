#include "ui/widgets/looks/SpriteReferenceBase.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/GlobalContext.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(SpriteReferenceBase)

void SpriteReferenceBase::EnsureSheetIsLoaded(GlobalContext& context, const std::string& spritesheetName) {
    if (Sprites::LoadSheet(spritesheetName)) return;  // a sheet that comes with the game
    EnvironmentSpritesheetService& lands = *context.landSpritesheetService;
    const int landNumber = lands.GetSpritesheetLandNum(spritesheetName);
    if (landNumber >= 0) lands.LoadLandSpritesheets(landNumber, context.Config());
}
