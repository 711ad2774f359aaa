// The tribes' page of the main screen: the player's own tribe, or those to choose from.
#pragma once

#include "ui/MainDialogPage.h"
#include "ui/RootUI.h"

class FindTribeScreen;
class PlayerTribeScreen;

class TribeDialog final : public MainDialogPage, public ICurrencyChangeListener {
    UI_COMPONENT(TribeDialog, MainDialogPage)
public:
    void InitPage() override;
    void RefreshPages();  // after the player has joined or left, or the tribe has changed
    void PlayerCurrencyChanged(CurrencyType currencyType) override;

protected:
    void OnPageActive() override { RefreshPages(); }

private:
    void OpenTipsPopup();

    Ref<FindTribeScreen> findTribeScreen;
    Ref<PlayerTribeScreen> playerTribeScreen;

    std::string playerTribeId;  // as it was seen here last; empty: none
};
