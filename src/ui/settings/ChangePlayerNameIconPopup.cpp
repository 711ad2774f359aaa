#include "ui/settings/ChangePlayerNameIconPopup.h"

#include "app/Names.h"
#include "app/PlayerCache.h"
#include "engine/device/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/TextInput.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/player_audits.h"
#include "services/OutsideServices.h"
#include "ui/ProfilePicture.h"
#include "ui/UIService.h"

UI_TEMPLATE(ChangePlayerNameIconPopup, profileImage, prevIconButton, nextIconButton, saveButton, nameInput)

void ChangePlayerNameIconPopup::Init(bool inTutorial) {
    isTutorial = inTutorial;
    const PlayerTO& player = *globalContext->player;
    const RootConfig& root = *globalContext->Config().root;
    automaticPlayerName = GetDefaultPlayerName(*globalContext->localisation, player.playerId);
    originalPlayerName = player.coreInfo->playerName;
    originalPlayerIcon = player.coreInfo->playerIcon;

    nameInput->SetCharacterLimit(root.maxPlayerNameLength);
    const auto connected = OwnFacebookPlayer(*globalContext);
    const std::string usual = connected && !connected->name.empty() ? connected->name : automaticPlayerName;
    nameInput->SetTextSilently(originalPlayerName.empty() ? usual : originalPlayerName);
    nameInput->onChanged.Add<&ChangePlayerNameIconPopup::OnNameChanged>(this);
    nameInput->onEndEdit.Add<&ChangePlayerNameIconPopup::OnNameEntered>(this);
    saveButton->SetAction<&ChangePlayerNameIconPopup::SavePlayerBasicInfoAndClose>(this);
    prevIconButton->SetAction<&ChangePlayerNameIconPopup::ShowPreviousIcon>(this);
    nextIconButton->SetAction<&ChangePlayerNameIconPopup::ShowNextIcon>(this);

    // A player who has chosen no icon begins with the face that all other screens show.
    ShowIcon(PlayerService::GetPlayerProfileIconName(originalPlayerIcon, globalContext->Config(), player.playerId));
    nameInput->Focus();
    if (connected && !connected->pictureURL.empty()) {  // everybody sees that picture, so there is no icon to choose
        prevIconButton->object->SetActive(false);
        nextIconButton->object->SetActive(false);
        StartLastingRoutine(ShowProfilePicture(globalContext, connected, profileImage));
    } else if (isTutorial) {
        StartRoutine(ShuffleIcons());
    }
}

Routine ChangePlayerNameIconPopup::ShuffleIcons() {
    for (const auto& button : {saveButton, prevIconButton, nextIconButton}) button->object->SetActive(false);
    for (int left = Random::Between(10, 19); left > 0; --left) {
        ShowPreviousIcon();
        co_await Wait{0.1};
    }
    prevIconButton->object->SetActive(true);
    nextIconButton->object->SetActive(true);
    co_await Wait{0.3};
    saveButton->object->SetActive(true);
}

void ChangePlayerNameIconPopup::OnNameChanged() {
    saveButton->SetInteractable(!nameInput->GetTrimmedText().empty());
}
void ChangePlayerNameIconPopup::OnNameEntered() {
    nameInput->SetText(globalContext->outsideServices->profanityFilter->Clean(nameInput->GetTrimmedText()));
}

void ChangePlayerNameIconPopup::ShowIcon(const std::string& icon) {
    newPlayerIcon = icon;
    globalContext->uiService->SetSpriteImage("PlayerProfile", icon, *profileImage);
}
void ChangePlayerNameIconPopup::IncrementPlayerIcon(int step) {
    const auto& icons = globalContext->Config().root->playerProfileSpriteNames;
    const int count = static_cast<int>(icons.size());
    if (count == 0) return;
    const auto shown = std::find(icons.begin(), icons.end(), newPlayerIcon);
    const int index = shown == icons.end() ? -1 : static_cast<int>(shown - icons.begin());
    const int next = index + step;
    ShowIcon(icons[next < 0 ? count - 1 : next % count].str());
}

// The back key closes the popup without saving, so it belongs to none of its buttons.
void ChangePlayerNameIconPopup::OnFrame(float) {
    if (Keyboard::WentUp(Key::Escape)) Close();
}
void ChangePlayerNameIconPopup::SavePlayerBasicInfoAndClose() {
    nameInput->EndEdit();  // cleans what was typed last
    SavePlayerBasicInfo();
    Close();
}
void ChangePlayerNameIconPopup::Close() {
    if (isTutorial && !hasSavedChange) SavePlayerBasicInfo();
    UIPopup::Close();
}
void ChangePlayerNameIconPopup::SavePlayerBasicInfo() {
    const std::string newName = nameInput->GetText();
    const bool hasNewName = newName != originalPlayerName && newName != automaticPlayerName;
    if (newName.empty() || (!hasNewName && newPlayerIcon == originalPlayerIcon)) return;
    hasSavedChange = true;
    const auto change = std::make_shared<SavePlayerBasicInfoAuditChange>();
    change->audit.name = newName;
    change->audit.icon = newPlayerIcon;
    Enact(*globalContext, change);
}
