// The profile of somebody else: FriendsService::ViewPlayerProfile.
#pragma once

#include "ui/settings/AbstractPlayerProfilePopup.h"

class FacebookPlayerDisplay;
class TribeInfoDisplay;

class OtherPlayerProfilePopup final : public AbstractPlayerProfilePopup {
    UI_COMPONENT(OtherPlayerProfilePopup, AbstractPlayerProfilePopup)
public:
    static constexpr const char* kTemplate = "UI/PlayerProfile/OtherPlayerProfilePopup";

    static void Show(GlobalContext& context, const Shared<PlayerTO>& player);
    void Init(const Shared<PlayerTO>& player);

private:
    void ShowTribe();
    void InitButtons();
    void VisitLand();
    void AddPlayerAsFriend();
    void SendMessageToPlayer();
    void RemovePlayerAsFriend();
    void Remove();

    Ref<FacebookPlayerDisplay> facebookPlayerDisplay;
    Ref<TribeInfoDisplay> tribeInfoDisplay;
    Ref<Text> starSignText, landText;
    Ref<Image> starSignImage;
    Ref<CustomButton> addButton, messageButton, removeFriendButton;
};
