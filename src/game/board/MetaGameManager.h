// The running events on the main screen: a list of buttons at each side of the pages that have room for them, and the
// popup of one that has begun. What is in the lists, and how event currency comes to them, is their display manager's.
#pragma once

#include "events/base/EventKeeper.h"
#include "ui/main/EventLists.h"

class MergePage;
class MetaGameProgressDisplayManager;
class MiniGameShop;

class MetaGameManager final : public EventLists {
    UI_COMPONENT(MetaGameManager, EventLists)
public:
    static MetaGameManager* Of(const GlobalContext& context);  // null: there is no main screen

    // Until the player is back on the main screen, or looks at the board already, and all tokens have arrived there.
    static Routine UntilBoardMayOpen(Ref<GlobalContext> context, std::string boardId);

    void Init(GlobalContext& context) override;
    void SetMainDialogPage(MainDialogPageType page) override;
    void ClaimReachedLevels() const override;
    void ShowGains(bool hasBalanceChanged) const override;
    void TokensComeFrom(const Object& source) const override;
    bool AreTokensFlying() const override;
    void RefreshButtons() const;  // the offers' button beside them has come or gone
    MetaGameProgressDisplayManager& displayManager() const { return *metaGameDisplayManager; }

protected:
    void OnRectChanged() override { UpdateMetaGameIconsToShow(); }
    void OnFrame(float seconds) override;

private:
    void UpdateMetaGameIconsToShow();
    void MakeRoomOnMergePage();
    void OnBoardTouched();
    void Announce();
    Routine OpenLongestUnseen(std::vector<std::string> ids, Action whenSeen);

    Ref<Animator> animator;
    Ref<MetaGameProgressDisplayManager> metaGameDisplayManager;

    Ref<GlobalContext> globalContext;
    Ref<MergePage> mergePage;
    Ref<MiniGameShop> spinShop;
    MainDialogPageType currentPageType = {};
    std::vector<EventKeeper::Run> announced;
    std::vector<std::string> unannounced;  // events whose popup waits for its moment
};
