// The main screen: opens after login and stays under every other dialog. It holds the five pages, the bar with the
// balances above them and the navigation below, and shows every reward that a feature gives. Balances are changed
// before, by the player services. Once a frame it compares them with those shown, and whoever shows one hears of it:
// nobody refreshes a balance by hand.
//
//     MainDialog* main = globalContext->rootUI->GetMainDialog();
//     main->SetPage(MainDialogPageType::Land, Action::To<&BuildLesson::OnLandShown>(this));
//     main->AddCurrencyShowParticles(reward, chest->object);
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "codec/Containers.h"
#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "schema/config_types.h"
#include "schema/currency.h"
#include "ui/MainDialogPage.h"
#include "ui/UIDialog.h"
#include "ui/currency/CurrencyDisplayDictionary.h"
#include "ui/currency/HeldBack.h"

class CurrencyDisplay;
class DialogOpener;
class EndTimeDisplay;
class EventLists;
class MainMenu;
class MessageDisplayer;
class NavigationBar;
class PageScroller;
class PageScrollHandler;
class PeaceShieldStatusUI;
class ShieldDisplay;
class SpriteItemCounter;
struct CurrencyChange;

class MainDialog : public GameUIDialog {
    UI_COMPONENT(MainDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/MainDialog";

    void InitDependencies(GlobalContext& context) override;

    // ---- Pages
    MainDialogPage* GetPage(MainDialogPageType type) const;
    MainDialogPage* GetCurrentPage() const { return GetPage(currentPageType); }
    template <class T>
    T* GetPage() const {
        for (const auto& [type, page] : pages) {
            if (T* found = dynamic_cast<T*>(page.get())) return found;
        }
        return nullptr;
    }
    int GetPageIndex(MainDialogPageType type) const;  // from left to right; -1: there is no such page
    MainDialogPageType CurrentPageType() const { return currentPageType; }
    bool isChangingPage() const;

    // False: it is there already, or there is no such page, and the callback has been called; or the current page is in
    // the middle of something, and nothing happens. The callback does not come when another change cuts this one off.
    bool SetPage(MainDialogPageType newPageType, Action onChangeComplete = {});
    void SetPageImmediate(MainDialogPageType newPageType);  // also wakes up a page that is current already
    Routine WaitForPageChange(Action onComplete);
    void ShowBuildUI() { SetPage(MainDialogPageType::Land); }

    NavigationBar& navigationBar() const { return *m_NavigationBar; }
    MainMenu& mainMenu() const { return *m_MainMenu; }
    EventLists& metaGameManager() const { return *m_MetaGameManager; }
    template <class T>
    T* GetDialogOpenerByType() const {
        for (const auto& opener : dialogOpeners) {
            if (T* found = dynamic_cast<T*>(opener.get())) return found;
        }
        return nullptr;
    }
    void RefreshNotifications();
    void SetUserInteractionEnabled(bool interactable);
    void ShowMessage(const std::string& message);
    void GoToShop(CurrencyType type);  // to the section that sells it

    // ---- Balances: src/ui/main/MainCurrencies.cpp
    // Particles for what was credited in this frame (or held back until now: ui/currency/HeldBack.h), at most 30, and
    // the amount itself unless rewards are being shown already. The balance counts it when they arrive, or at once when
    // none fly; then comes the callback. Returns what is held back meanwhile, for callers that may take the currency
    // back.
    HeldBack AddCurrencyShowParticles(const CurrencyAmount& currency, Object* particleSource,
                                      Object* particleTarget = nullptr, Action onParticlesReachedTarget = {},
                                      bool forceShowRewardDialog = false);
    void SetCurrencyVisibility(bool visible);
    CurrencyDisplay* GetCurrencyDisplay(CurrencyType type) const { return currencyDisplays.GetCurrencyDisplay(type); }
    Object& GetShieldAnimTarget() const;
    PeaceShieldStatusUI& peaceShieldDisplay() const { return *m_PeaceShieldDisplay; }
    void ResetFreeEnergyTimer();

    static constexpr int MaxParticlesToDisplay = 30;

    // ---- Rewards: src/ui/main/MainRewards.cpp. They were credited in this frame, or held back until now. Shields come
    // with a show of their own.
    void AddCurrencyWithRewardAnimation(const CurrencyAmount& currency, Action onAnimationFinished,
                                        const std::string& shopRewardSprite = {}, bool showRewardCard = true,
                                        Ref<Object> particleTarget = nullptr);
    void AddCurrencyWithRewardAnimation(CurrencyList currencies, Action onAnimationFinished,
                                        bool showRewardCard = true);
    void RefreshCurrencyWithBonus(const std::vector<CurrencyChange>& bonusCurrencies, const std::string& bonusTitle,
                                  Action onAnimationFinished);  // without a title: "Bonus"
    void RefreshCurrenciesWithRewardAnimation(CurrencyList currencies, Action onAnimationFinished);
    void PlayShieldAppearanceAnimation(const CurrencyAmount& shields, Action onAnimationFinished);
    // Shows what was paid for a shield too many.
    void ShowConvertedShields(const CurrencyAmount& received, Action onAnimationFinished);
    // Shows what an event has paid, and the bonuses that raised it.
    void AddCurrencyWithMetaGameRewardAnimation(const CurrencyList& currencies, const CurrencyList& bonuses,
                                                Vec2 metaGameButtonPosition, Action onAnimationFinished);

protected:
    void OnFrame(float seconds) override;
    void OnLateFrame(float seconds) override;

private:
    Ref<Group> interactionCanvasGroup;
    Ref<PageScroller> pageScroller;
    Ref<PageScrollHandler> pageScrollHandler;
    Ref<MainDialogPage> shopPage, slotPage, landViewPage, mergePage, tribePage;
    Ref<NavigationBar> m_NavigationBar;
    Ref<MainMenu> m_MainMenu;
    Ref<EventLists> m_MetaGameManager;
    Ref<MessageDisplayer> messageDisplayer;
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    Ref<Animator> currencyAnimator;
    Ref<SpriteItemCounter> shieldCounter;
    Ref<SimpleAnimation> shieldCounterAnimation;  // plays when a shield is added
    Ref<ShieldDisplay> shieldDisplay;
    Ref<PeaceShieldStatusUI> m_PeaceShieldDisplay;
    Ref<Object> shieldDisplayRoot, freeEnergyTimerObj;
    Ref<EndTimeDisplay> freeEnergyTimer;

    void InitPages();
    void InitNavigationBar(MainDialogPageType selected);
    void ShowOnlyPage(const MainDialogPage* shown);
    void ShowNeighbours();
    void OnTurned(int index);  // the page to which a finger has drawn the strip
    void LeaveCurrentPage();
    void AfterPageChange(MainDialogPageType newPageType);
    void OnDialogShown(bool isShowingPopups);
    void OnRecordReplaced(bool isBoardNew);

    void InitCurrencies();
    bool WatchBalances();  // true: some have changed
    void ShowBalance(CurrencyType type);
    void UpdateDisplayedCurrencyTypes(const MainDialogPage& activePage);
    void ShowShields();
    bool IsBarCovered() const;
    Object* ParticleTarget(CurrencyType type) const;
    void FlyShield(int64_t amount, Action arrived);
    Action FlyWhenSeen(CurrencyList currencies);
    void InitFreeEnergyTimer();
    void TakeFreeEnergy();
    void ShowFreeEnergyTimer();

    std::map<MainDialogPageType, Ref<MainDialogPage>> pages;
    std::vector<Ref<DialogOpener>> dialogOpeners;
    CurrencyDisplayDictionary currencyDisplays;
    struct SeenBalance {
        int64_t owned = 0, shown = 0, held = 0;
    };
    std::map<std::string, SeenBalance, std::less<>> seenBalances;  // by the currency's id
    MainDialogPageType currentPageType = MainDialogPageType::None;
    bool isInitialized = false, areBalancesSeen = false;
};
