#include "ui/widgets/displays/TribeInfoDisplay.h"

#include "app/GlobalContext.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/tribes.h"
#include "ui/UIService.h"

UI_TEMPLATE(TribeInfoDisplay, tribeIconImage, tribeNameText, tribeLevelText, memberCountText, starCountText)

void TribeInfoDisplay::Init(const TribeBasicInfo& tribe) {
    const GameConfig& config = globalContext->Config();
    if (const IconTemplate* crest = config.GetTribeIconById(tribe.tribeIcon)) {
        globalContext->uiService->SetSpriteImage("TribeIcons", crest->spriteName, *tribeIconImage);
    }
    tribeNameText->SetText(tribe.tribeName);
    if (Text* level = tribeLevelText.get()) {
        level->SetText(Translate("Tribe_LevelFormat", tribe.xpLevel));
    }
    if (Text* members = memberCountText.get()) {
        members->SetText(CurrencyHelper::FormatCurrencyAmountLongForm(tribe.memberAmount) + "/" +
                         std::to_string(config.root->tribeConfig->maxMemberCapacity));
    }
    if (Text* stars = starCountText.get()) stars->SetText(CurrencyHelper::FormatCurrencyAmount(tribe.starSum));
}
