// What many screens show in the same way: sprites by sheet and name, icons of items and events, ranks, labels.
//
//     globalContext->uiService->SetSpriteImage("Pets", pet.iconName, *portrait);
#pragma once

#include <string>

#include "engine/draw/Sprite.h"
#include "schema/forward/board.h"
#include "schema/forward/events.h"

class Image;
class LocalisationRepository;
class Object;
class SpritesheetPool;
class Text;

class UIService {
public:
    explicit UIService(SpritesheetPool& spritesheetPool) : spritesheetPool(spritesheetPool) {}
    Sprite LoadSpriteFromSheet(std::string_view spritesheetName, std::string_view imageName) const;
    // False: there is none, and the image is empty.
    bool SetSpriteImage(std::string_view spritesheetName, std::string_view imageName, Image& image) const;
    bool SetMergeItemSprite(std::string_view iconName, Image& image) const;
    void SetMergeItemSprite(const ItemLevelTemplate* mergeItemLevelTemplate, Image& image) const;
    bool SetMetaGameIcon(const MetaGameTemplate& metaGameTemplate, Image& image) const;
    void SetMetaGamePicture(const MetaGameTemplate& metaGameTemplate, Image& image) const;  // the icon, in large
    void AssignDefaultFacebookImage(Image& image) const;  // of players without a picture

    // A trophy for the first three, a number for the others.
    void SetRankTextAndTrophy(int rank, Text& rankText, Image& trophyImage) const;
    void SetRankText(int rank, Text& rankText) const;
    static std::string RankText(int rank);  // no longer than a narrow column

    void SetControlLabel(Object& control, const std::string& labelText) const;  // when it has one
    void SetControlLabel(Object& control, const std::string& labelNameInLocalisation,
                         const LocalisationRepository& localisationRepository) const;

private:
    SpritesheetPool& spritesheetPool;
};
