#include "app/LocalPlayerDataStore.h"

#include "app/DeviceRecords.h"
#include "engine/core/Contains.h"
#include "model/PlayerCurrencyService.h"
#include "schema/chests.h"
#include "schema/tribe.h"

static constexpr const char* kFile = "localPlayerData.bytes";

LocalPlayerDataStore* LocalPlayerDataStore::instance = nullptr;

LocalPlayerDataStore::LocalPlayerDataStore() {
    LoadFile();
    instance = this;
}
LocalPlayerDataStore::~LocalPlayerDataStore() {
    if (instance == this) instance = nullptr;
}

// Moves what earlier versions have stored to its present fields; the next save has only these.
static void TakeOverFromEarlierVersions(LocalPlayerData& data) {
    const auto show = [&data](const CurrencyList& prizes) {
        if (!prizes.empty()) data.unseenPrizes.Add().currencies = prizes;
    };
    show(std::exchange(data.earlierUnseenPrizes, {}));
    for (const LocalEventEnd& end : std::exchange(data.earlierUntoldEnds, {})) show(end.currencies);
    for (const LocalTribeWords& words : std::exchange(data.earlierTribeWords, {})) {
        SaidToTribe& said = data.saidToTribe.Ensure(words.time, &SaidToTribe::time);
        said.tribeId = words.tribeId;
        TribeChatTO& line = said.line.Ensure();
        line.tribeChatType = words.type;
        line.fromPlayerId = data.playerId;
        line.time = words.time;
        line.text = words.text;
    }
}

void LocalPlayerDataStore::LoadFile() {
    localData = DeviceRecords::Read<LocalPlayerData>(kFile);
    TakeOverFromEarlierVersions(localData.Ensure());
}

void LocalPlayerDataStore::SaveFile() const {
    DeviceRecords::WriteSoon(kFile, *localData);
}

void LocalPlayerDataStore::SaveIfChanged() {
    if (std::exchange(isChanged, false)) SaveFile();
}

void LocalPlayerDataStore::SetPlayer(const protobuf::Str& playerId) {
    if (!localData->playerId.empty() && localData->playerId != playerId) {
        SaveFile();
        const Shared<const LocalPlayerData> before =
            std::exchange(localData, DeviceRecords::ReadOf<LocalPlayerData>(playerId, kFile));
        TakeOverFromEarlierVersions(localData.Ensure());
        localData->bundleInfo = before->bundleInfo;  // these belong to the device
        localData->hasLikedFBPage = before->hasLikedFBPage;
        isChanged = true;  // or a kill would bring back what an erased game has left
    }
    localData->playerId = playerId;
}

void LocalPlayerDataStore::FindUnseen(const PlayerCoreTO& core) {
    unseen = {};
    const auto& before = std::as_const(localData)->balancesWhenAsked;
    if (before.empty()) return;
    for (const auto* balances : {&core.currencies, &core.lessUsedCurrencies}) {
        for (const CurrencyAmount& owned : *balances) {
            const int64_t more = owned.amount - AmountOf(before, owned.currencyTemplateId);
            if (more > 0) unseen.Add(protobuf::Make<CurrencyAmount>(owned.currencyTemplateId, more));
        }
    }
}

void LocalPlayerDataStore::ForgetUnseen() {
    localData->balancesWhenAsked.Clear();
    unseen = {};
}

void LocalPlayerDataStore::RecordNewCard(std::string_view cardSetId, std::string_view cardId) {
    auto& cards = localData->albumData.Ensure(cardSetId, &LocalAlbumData::cardSetId).newCards;
    if (Contains(cards, cardId)) return;
    cards.push_back(cardId);
    isChanged = true;
}

std::optional<std::vector<std::string>> LocalPlayerDataStore::GetNewCardsForCardSet(std::string_view cardSetId,
                                                                                    const CardSets& cardSets) const {
    const LocalAlbumData* album = localData->albumData.Find(cardSetId);
    if (!album) return {};
    std::vector<std::string> cards;
    const CardSetTemplate* cardSet = cardSets.Find(cardSetId);
    for (const protobuf::Str& card : album->newCards) {
        if (cardSet && Contains(cardSet->currencyTemplateIds, card)) cards.emplace_back(card);
    }
    return cards;
}

int LocalPlayerDataStore::GetNewCardCount(const CardSets& cardSets) const {
    size_t count = 0;
    for (const LocalAlbumData& album : localData->albumData) {
        count += GetNewCardsForCardSet(album.cardSetId, cardSets)->size();
    }
    return static_cast<int>(count);
}

bool LocalPlayerDataStore::HasPetData(std::string_view petId) const {
    return Contains(localData->newPetData, petId);
}
void LocalPlayerDataStore::AddNewPets(const std::vector<std::string>& petIds) {
    localData->newPetData.insert(localData->newPetData.end(), petIds.begin(), petIds.end());
    isChanged = true;
}
void LocalPlayerDataStore::RemoveNewPet(std::string_view petId) {
    const auto found = std::ranges::find(localData->newPetData, protobuf::Str(petId));
    if (found == localData->newPetData.end()) return;
    localData->newPetData.erase(found);
    isChanged = true;
}

void LocalPlayerDataStore::UpdateBundleVersion(const std::string& id, int version) {
    localData->bundleInfo.Ensure(id, &LocalDownloadedBundleInfo::id).version = version;
}
