#include "../Checks.h"
#include "schema/ads.h"
#include "schema/board.h"
#include "schema/characters.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/mini_games.h"
#include "schema/pets.h"
#include "schema/quests.h"
#include "schema/reminders.h"
#include "schema/shop.h"
#include "schema/translation.h"

namespace {

// {0} and the like; a text with several forms has those of all.
std::string Placeholders(const ContentFolder::Text& text) {
    std::set<char> found;
    for (const std::string& form : text.forms) {
        for (size_t at = form.find('{'); at != form.npos; at = form.find('{', at + 1)) {
            if (at + 2 < form.size() && form[at + 2] == '}' && form[at + 1] >= '0' && form[at + 1] <= '9')
                found.insert(form[at + 1]);
        }
    }
    std::string all;
    for (const char digit : found) all += std::string(all.empty() ? "{" : " {") + digit + "}";
    return all;
}

// What makes parts of a text look different: each "~" and each tag, such as "<sprite".
std::string Marks(const ContentFolder::Text& text) {
    std::string most;
    for (const std::string& form : text.forms) {
        std::multiset<std::string> found;
        for (size_t at = form.find_first_of("~<"); at != form.npos; at = form.find_first_of("~<", at + 1)) {
            const size_t end = form[at] == '~' ? at + 1 : form.find_first_of("= >", at);
            found.insert(form.substr(at, end - at));
        }
        std::string all;
        for (const std::string& mark : found) all += (all.empty() ? "" : " ") + mark;
        if (all.size() > most.size()) most = all;
    }
    return most.empty() ? "none" : most;
}

}  // namespace

CONFIG_CHECK(Languages) {
    for (const auto& [language, texts] : folder.texts) {
        for (const auto& [other, otherTexts] : folder.texts) {
            for (const auto& [key, text] : texts) {
                const auto same = otherTexts.find(key);
                AtText(text.file, key);
                Need(std::ranges::none_of(text.forms, &std::string::empty), "is empty");
                Need(same != otherTexts.end(), "is missing in texts/" + other);
                if (same == otherTexts.end() || other <= language) continue;
                const std::string here = Placeholders(text), there = Placeholders(same->second);
                Need(here == there, "has " + (here.empty() ? "no placeholder" : here) + ", but in " +
                                        same->second.file + " it has " + (there.empty() ? "none" : there));
                Need(Marks(text) == Marks(same->second),
                     "has the marks " + Marks(text) + ", but in " + same->second.file + " " + Marks(same->second));
                Need(text.forms.size() > 1 || same->second.forms.size() <= 1,
                     "has one form, but in " + same->second.file + " one for each range of amounts");
            }
        }
    }
    for (const TranslationDisplayItem& offered : root.translationDisplayItems) {
        AtRoot("translationDisplayItems");
        Need(folder.texts.contains(offered.language.str()),
             "offers " + offered.language.str() + ": write texts/" + offered.language.str());
    }
}

// What the game puts into a text must have its place there, in whatever language.
CONFIG_CHECK(FilledTexts) {
    static const std::pair<const char*, const char*> kFilled[] = {
        {"Standard_CurrencyAmountFormat", "{0} {1}"},
        {"Login_AssetBundleDownloadFormat", "{0} {1} {2}"},
        {"OutOfSync_MessageFormat", "{0}"},
        {"SlotMachine_FreeSpins_Format", "{0} {1}"},
        {"Attack_WinMultiplier", "{0}"},
        {"Warrant_Text1", "{0}"},
        {"SupportEmailBody", "{0} {1} {2} {3} {4} {5}"},
        {"NewsPopup_EventMessage_Join", "{0} {1} {2}"},
        {"Tribe_Chat_CheckInAutomaticMessage", "{0}"},
        {"CardSetUI_LevelFormat", "{0}"},
        {"MergeItem_LevelFormat", "{0} {1}"},
    };
    for (const auto& [language, texts] : folder.texts) {
        for (const auto& [key, places] : kFilled) {
            const auto text = texts.find(key);
            if (text == texts.end()) continue;  // TextsOfIds and the tests ask for it
            AtText(text->second.file, key);
            Need(Placeholders(text->second) == places, std::string("must have the places ") + places);
        }
    }
}

CONFIG_CHECK(SpritesInTexts) {
    constexpr std::string_view tag = "<sprite name=";
    for (const auto& [language, texts] : folder.texts) {
        for (const auto& [key, text] : texts) {
            AtText(text.file, key);
            for (const std::string& form : text.forms) {
                for (size_t at = form.find(tag); at != form.npos; at = form.find(tag, at + 1)) {
                    const size_t begin = at + tag.size();
                    const std::string name = form.substr(begin, form.find('>', begin) - begin);
                    if (name.starts_with('{')) continue;  // the code says which
                    const auto sheets = folder.SheetsWith(name);
                    Need(!sheets.empty(), "shows the sprite " + name + ", which nobody made");
                    Need(sheets.size() < 2, "shows a sprite that several sheets have: write " +
                                                (sheets.empty() ? "" : sheets[0]) + "/" + name);
                }
            }
        }
    }
}

// What the player reads for an id is found under a key made from it.
CONFIG_CHECK(TextsOfIds) {
    const auto need = [&](const std::string& key) {
        std::string lacking;
        for (const auto& [language, texts] : folder.texts) {
            if (!texts.contains(key)) lacking += (lacking.empty() ? "texts/" : " and texts/") + language;
        }
        Need(lacking.empty(), "has no text: add \"" + key + "\" to " + lacking);
    };
    for (const CurrencyTemplate& currency : config.currencies) {
        At("currencies", currency.id);
        need((currency.currencyType == CurrencyType::Cards ? "" : "CurrencyName_") + currency.id.str());
    }
    for (const LandTemplate& land : config.lands) {
        At("lands", land.order);
        need("LandName_" + land.id.str());
    }
    for (const LandTemplate& land : config.specialLands) {
        At("specialLands", land.order);
        need("LandName_" + land.id.str());
    }
    for (const PetTemplate& pet : config.pets) {
        At("pets", pet.petId);
        for (const char* family : {"PetName_", "PetDesc_", "PetBio_", "PetUsedMessageFormat_"})
            need(family + pet.petId.str());
    }
    for (const CardSetTemplate& set : config.cardSets) {
        At("cardSets", set.cardSetId);
        need(set.cardSetId.str());
    }
    for (const ChestTemplate& chest : config.chests) {
        At("chests", chest.chestId);
        need("ChestType_" + protobuf::NameOf(chest.chestType) + "_enum");
    }
    for (const ItemLevelTemplate& item : config.itemLevels) {
        At("itemLevels", item.groupIdAndLevel);
        const std::string id = item.groupIdAndLevel.str();
        need("MergeItem_" + id.substr(0, id.find('-')));
    }
    for (const BundleProduct& bundle : config.bundles) {
        At("bundles", bundle.iapId);
        need("BundleName_" + bundle.name.str());
        need("BundleAd_" + bundle.name.str());
    }
    for (const BackpackItem& item : config.backpackItems) {
        At("backpackItems", item.currencyId);
        need("BackpackInfo_" + item.currencyId.str());
    }
    for (const AchievementSetTemplate& set : config.achievementSets) {
        At("achievementSets", set.achivementSetId);
        need("AchievementPopup_QuestTitle_" + set.achivementSetId.str());
        need("AchievementPopup_QuestRequirement_" + set.achivementSetId.str());
    }
    for (const AdsWatchingProduct& product : config.adsWatchingProducts) {
        At("adsWatchingProducts", product.id);
        need("AdsWatchingProduct_Title_" + protobuf::NameOf(product.currencyType));
    }
    for (const QuestTemplate& quest : config.quests) {
        At("quests", quest.questId);
        need("CharacterName_" + quest.questGiverSpriteName.str());
    }
    const auto needSpeakers = [&](const protobuf::MessageList<CharacterMessageConfig>& messages) {
        for (const CharacterMessageConfig& message : messages) {
            need("CharacterName_" + message.assetName.str());
            Need(folder.HasTemplate("QuestGivers/" + message.assetName.str()),
                 "lets " + message.assetName.str() + " speak: draw ui/QuestGivers/" + message.assetName.str() + ".ui");
        }
    };
    for (const LandCharacterMessageList& talk : config.landCharacterMessages) {
        At("landCharacterMessages", talk.landNumber);
        needSpeakers(talk.messages);
    }
    AtRoot("defaultNewLandMessages");
    for (const CharacterMessageList& talk : root.defaultNewLandMessages) needSpeakers(talk.messages);
    for (const MetaGameTemplate& event : config.metaGames) {
        At("metaGames", event.id);
        need(event.nameTextId.str() + "_MetaTitle");
        need(event.id.str() + "_MetaDescription");
        for (const MetaGameTemplate& other : config.metaGames) {  // who copies an event needs what its popup says
            const std::string instruction = "_CollectInstruction";
            if (other.dialogPrefabName == event.dialogPrefabName &&
                folder.texts.begin()->second.contains(other.nameTextId.str() + instruction))
                need(event.nameTextId.str() + instruction);
        }
    }
    for (const NotificationSchedule& reminder : config.notificationSchedules) {
        At("notificationSchedules", reminder.typeId);
        need("NotificationTitle_" + reminder.typeId.str());
        need("NotificationMessage_" + reminder.typeId.str());
    }
    for (const CurrencyTemplate& currency : config.currencies) {
        At("currencies", currency.id);
        if (currency.currencyType == CurrencyType::WildCard) need(currency.id.str() + "_Instruction");
    }
}
