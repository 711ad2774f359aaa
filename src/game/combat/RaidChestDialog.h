// The chest that a raid has found and that a video opens. The raid offers it at its end; who was kept from that end, as
// the game was closed before, is offered it after the next login.
#pragma once

#include "ui/UIDialog.h"

class AdChestScreen;

class RaidChestDialog final : public GameUIDialog {
    UI_COMPONENT(RaidChestDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/AttackingPlayers/RaidChestDialog";

    static std::string ChestForVideo(const GlobalContext& context);  // empty: none now
    static void NoteFound(const GlobalContext& context, bool isWaiting);

    void Init(Action whenOver);

private:
    void OnChestClosed(bool watched);

    Ref<AdChestScreen> adChestScreen;
    Action onOver;
};
