#include "ui/UIService.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/device/Log.h"
#include "engine/ui/Widgets.h"
#include "schema/board.h"
#include "schema/events.h"

namespace {
constexpr const char* kMergeItemSheets[] = {"MergeItems1", "MergeItems2", "MergeItems3", "MergeItems4", "MergeItems5"};
constexpr int kLongestRank = 9999;
}  // namespace

// Empty when there is none: for those who have another to show.
Sprite UIService::LoadSpriteFromSheet(const std::string& spritesheetName, const std::string& imageName) const {
    return spritesheetPool.GetSprite(spritesheetName, imageName);
}

// The player sees a gap, so the log calls it an error.
bool UIService::SetSpriteImage(const std::string& spritesheetName, const std::string& imageName, Image& image) const {
    const Sprite sprite = LoadSpriteFromSheet(spritesheetName, imageName);
    image.SetSprite(sprite);
    if (!sprite && !imageName.empty()) {
        Log::Write(Log::Error, "the sheet " + spritesheetName + " has no sprite " + imageName);
    }
    return bool(sprite);
}

bool UIService::SetMergeItemSprite(const std::string& iconName, Image& image) const {
    if (iconName.empty()) return false;
    Sprite sprite;
    for (const char* sheet : kMergeItemSheets) {
        if (!sprite) sprite = LoadSpriteFromSheet(sheet, iconName);
    }
    image.SetSprite(sprite);
    if (!sprite) Log::Write(Log::Error, "no sheet of merge items has a sprite " + iconName);
    return bool(sprite);
}
void UIService::SetMergeItemSprite(const ItemLevelTemplate* mergeItemLevelTemplate, Image& image) const {
    if (mergeItemLevelTemplate) SetMergeItemSprite(mergeItemLevelTemplate->iconName.str(), image);
}

bool UIService::SetMetaGameIcon(const MetaGameTemplate& metaGameTemplate, Image& image) const {
    return SetSpriteImage(metaGameTemplate.spritesheet.str(), metaGameTemplate.iconName.str(), image);
}
void UIService::SetMetaGamePicture(const MetaGameTemplate& metaGameTemplate, Image& image) const {
    const Sprite large = LoadSpriteFromSheet("EventPictures", metaGameTemplate.iconName.str());
    if (large) return image.SetSprite(large);
    SetMetaGameIcon(metaGameTemplate, image);
}

void UIService::AssignDefaultFacebookImage(Image& image) const {
    SetSpriteImage("PlayerProfile", "AvatarEmpty", image);
}

void UIService::SetRankTextAndTrophy(int rank, Text& rankText, Image& trophyImage) const {
    const bool hasTrophy = rank <= 3;
    rankText.SetEnabled(!hasTrophy);
    trophyImage.SetEnabled(hasTrophy);
    if (!hasTrophy) return SetRankText(rank, rankText);
    SetSpriteImage("CommonUI", rank > 0 ? "trophy" + std::to_string(rank) : "", trophyImage);
}
void UIService::SetRankText(int rank, Text& rankText) const {
    rankText.SetText(rank > kLongestRank ? "10k+" : std::to_string(rank));
}

void UIService::SetControlLabel(Object& control, const std::string& labelText) const {
    if (Text* label = control.GetInChildren<Text>()) label->SetText(labelText);
}
void UIService::SetControlLabel(Object& control, const std::string& labelNameInLocalisation,
                                const LocalisationRepository& localisationRepository) const {
    SetControlLabel(control, localisationRepository.GetTranslation(labelNameInLocalisation));
}
