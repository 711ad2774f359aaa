#include "ui/UIService.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfigConstants.h"

#include "engine/device/Log.h"
#include "engine/ui/Widgets.h"
#include "schema/board.h"
#include "schema/events.h"

// Empty when there is none: for those who have another to show.
Sprite UIService::LoadSpriteFromSheet(std::string_view spritesheetName, std::string_view imageName) const {
    return spritesheetPool.GetSprite(spritesheetName, imageName);
}

// The player sees a gap, so the log calls it an error.
bool UIService::SetSpriteImage(std::string_view spritesheetName, std::string_view imageName, Image& image) const {
    const Sprite sprite = LoadSpriteFromSheet(spritesheetName, imageName);
    image.SetSprite(sprite);
    if (!sprite && !imageName.empty()) {
        Log::Write(Log::Error,
                   "the sheet " + std::string(spritesheetName) + " has no sprite " + std::string(imageName));
    }
    return bool(sprite);
}

bool UIService::SetMergeItemSprite(std::string_view iconName, Image& image) const {
    if (iconName.empty()) return false;
    Sprite sprite;
    for (const char* sheet : GameConfigConstants::MergeItemSheets) {
        if (!sprite) sprite = LoadSpriteFromSheet(sheet, iconName);
    }
    image.SetSprite(sprite);
    if (!sprite) Log::Write(Log::Error, "no sheet of merge items has a sprite " + std::string(iconName));
    return bool(sprite);
}
void UIService::SetMergeItemSprite(const ItemLevelTemplate* mergeItemLevelTemplate, Image& image) const {
    if (mergeItemLevelTemplate) SetMergeItemSprite(mergeItemLevelTemplate->iconName, image);
}

bool UIService::SetMetaGameIcon(const MetaGameTemplate& metaGameTemplate, Image& image) const {
    return SetSpriteImage(metaGameTemplate.spritesheet, metaGameTemplate.iconName, image);
}
void UIService::SetMetaGamePicture(const MetaGameTemplate& metaGameTemplate, Image& image) const {
    const Sprite large = LoadSpriteFromSheet("EventPictures", metaGameTemplate.iconName);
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
    rankText.SetText(RankText(rank));
}
std::string UIService::RankText(int rank) {
    constexpr int kLongestRank = 9999;
    return rank > kLongestRank ? "10k+" : std::to_string(rank);
}

void UIService::SetControlLabel(Object& control, const std::string& labelText) const {
    if (Text* label = control.GetInChildren<Text>()) label->SetText(labelText);
}
void UIService::SetControlLabel(Object& control, const std::string& labelNameInLocalisation,
                                const LocalisationRepository& localisationRepository) const {
    SetControlLabel(control, localisationRepository.GetTranslation(labelNameInLocalisation));
}
