// Spins and quests lead to fights: this plays them as somebody who taps whatever there is, and takes what they bring.
#pragma once

#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "engine/ui/Button.h"
#include "game/news/NewsPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

inline bool PlayFight(GameRun& run) {  // taps once; false if there is no fight
    bool isThere = false;
    std::vector<CustomButton*> buttons;
    for (const auto& dialog : run.Context().rootUI->DialogLayer().Children()) {
        if (dialog->Get<MainDialog>() || dialog->Get<NewsPromptDialog>() || !dialog->IsActive()) continue;
        dialog->CollectInChildren(buttons);
        isThere = true;
    }
    for (CustomButton* button : buttons) {
        const std::string& name = button->object->name;
        const bool isChoice = name == "friendListButton" || name == "revengeListButton" || name == "watchAdButton" ||
                              name == "shareButton" || name == "hurryButton";
        if (button->IsInteractable() && !isChoice) return button->onClick(), true;
    }
    return isThere;
}
