#include "ui/MainDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "config/GameConfigConstants.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "ui/DialogOpener.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/main/EventLists.h"
#include "ui/main/MainMenu.h"
#include "ui/main/NavigationBar.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/main/ShieldDisplay.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/layout/PageScrollHandler.h"
#include "ui/widgets/layout/PageScroller.h"

UI_TEMPLATE(MainDialog, interactionCanvasGroup, pageScroller, pageScrollHandler, shopPage, slotPage, landViewPage,
            mergePage, tribePage, m_NavigationBar, m_MainMenu, m_MetaGameManager, messageDisplayer, currencyDisplayList,
            currencyAnimator, shieldCounter, shieldCounterAnimation, shieldDisplay, m_PeaceShieldDisplay,
            shieldDisplayRoot, freeEnergyTimerObj, freeEnergyTimer)
UI_TRIGGERS(MainDialog, currencyAnimator, {"visible", {}}, {"!visible", {}})

void MainDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    context.dialogQueue->onDialogShown.Add<&MainDialog::OnDialogShown>(this);
    context.onRecordReplaced.Add<&MainDialog::OnRecordReplaced>(this);
    std::vector<DialogOpener*> openers;  // on the main screen itself and on its pages
    object->CollectInChildren(openers, true);
    for (DialogOpener* opener : openers) {
        RunGuarded("InitDependencies", opener, [&] {
            opener->InitDependencies(context);
            dialogOpeners.emplace_back(opener);
        });
    }
    InitCurrencies();
    m_MainMenu->Init(context);
    InitPages();
    if (context.analyticsHelper) {
        context.analyticsHelper->selectedItem = [main = Ref<MainDialog>(this)] {
            const MainDialogPage* board = main ? main->GetPage(MainDialogPageType::Merge) : nullptr;
            return board ? board->SelectedItem() : std::string();
        };
    }

    const bool startsOnMap = PlayerService::ShouldPlayerStartOnMap(*context.player, context.Config());
    currentPageType = startsOnMap ? MainDialogPageType::Land : MainDialogPageType::Merge;
    if (!GetCurrentPage()) currentPageType = pages.begin()->first;
    InitNavigationBar(currentPageType);
    InitFreeEnergyTimer();
    UpdateDisplayedCurrencyTypes(*GetCurrentPage());
    pageScrollHandler->ScrollToPanel(GetPageIndex(currentPageType), true);
    m_MetaGameManager->SetMainDialogPage(currentPageType);
    WatchBalances();
    isInitialized = true;
    context.dialogQueue->SetPage(currentPageType);
    GetCurrentPage()->SetPageActiveState(true);
    context.analyticsHelper->SurveyCheckShowButton(false, false);
}

// The page is left and entered again only when the board is another one, as that ends what the player is doing there.
void MainDialog::OnRecordReplaced(bool isBoardNew) {
    m_PeaceShieldDisplay->Refresh();
    RefreshNotifications();
    const bool isShown = currentPageType == MainDialogPageType::Land || currentPageType == MainDialogPageType::Merge;
    if (isBoardNew && isShown) SetPageImmediate(currentPageType);
}

void MainDialog::OnFrame(float) {
    if (!isInitialized) return;
    const MainDialogPage* page = GetCurrentPage();
    m_MainMenu->SetCanBeOpened(page && page->CanChangePage());
    pageScroller->SetPageScrollingEnabled(!globalContext->rootUI->IsLessonShown());
    ShowFreeEnergyTimer();
}

// ---- Pages

void MainDialog::InitPages() {
    pages = {{MainDialogPageType::Land, landViewPage},
             {MainDialogPageType::Merge, mergePage},
             {MainDialogPageType::Shop, shopPage},
             {MainDialogPageType::Tribe, tribePage},
             {MainDialogPageType::SlotMachine, slotPage}};
    for (const auto& page : {shopPage, slotPage, landViewPage, mergePage, tribePage}) {  // from left to right
        pageScrollHandler->AddPanel(*page->object);
    }
    for (auto next = pages.begin(); next != pages.end();) {
        const Ref<MainDialogPage> page = next->second;
        bool isBuilt = false;
        RunGuarded("InitPage", page.get(), [&] {
            page->InitDependencies(*globalContext, *this);
            page->InitPage();
            isBuilt = true;
        });
        page->SetPageVisibility(false);
        if (isBuilt) {
            ++next;
            continue;
        }
        for (const auto& part : page->object->Children()) part->SetActive(false);  // a page that failed stays empty
        next = pages.erase(next);
    }
    if (pages.empty()) throw FatalError("no page of the main screen could be built");
    pageScroller->onDragStarted.Add<&MainDialog::ShowNeighbours>(this);
    pageScroller->onTurned = Callback<int>::To<&MainDialog::OnTurned>(this);
}

void MainDialog::ShowNeighbours() {
    const int current = GetPageIndex(currentPageType);
    for (const auto& [type, page] : pages) {
        if (std::abs(GetPageIndex(type) - current) == 1) page->SetPageVisibility(true);
    }
}
// Acts like a press on the page's navigation button, which may be locked and then says so. If no other page opens, the
// strip goes back.
void MainDialog::OnTurned(int index) {
    const MainDialogPageType before = currentPageType;
    for (const auto& [type, page] : pages) {
        const NavigationBarButton* button =
            GetPageIndex(type) == index ? m_NavigationBar->GetButtonByType(type) : nullptr;
        if (!button || type == before) continue;
        if (button->Button().IsInteractable()) {
            button->Button().onClick();
        } else {
            button->Button().onDisabledClick();
        }
        break;
    }
    if (currentPageType != before) return;
    const Action back(this, [this] { ShowOnlyPage(GetCurrentPage()); });
    pageScrollHandler->ScrollToPanel(GetPageIndex(before), back);
}

void MainDialog::InitNavigationBar(MainDialogPageType selected) {
    m_NavigationBar->Init(selected, [this](MainDialogPageType clicked) { return SetPage(clicked); });
    m_NavigationBar->onNavigationButtonClicked.Add(
        {this, [this](MainDialogPageType clicked, MainDialogPageType previous, bool changed) {
             globalContext->analyticsHelper->LogUINavigationBarPress(clicked, previous, changed);
         }});
    for (const auto& [type, page] : pages) {
        NavigationBarButton* button = m_NavigationBar->GetButtonByType(type);
        if (!button) continue;
        Object* pageObjects = page->ObjectOverNavigationBarButton();
        if (pageObjects) button->SetPageObjectsOnButton(*pageObjects, true);
        page->SetObjOverNavButtonDelegate(Callback<bool>::To<&NavigationBarButton::SetShowPageObjectsOnButton>(button));
    }
}

MainDialogPage* MainDialog::GetPage(MainDialogPageType type) const {
    const auto found = pages.find(type);
    return found == pages.end() ? nullptr : found->second.get();
}
int MainDialog::GetPageIndex(MainDialogPageType type) const {
    const MainDialogPage* page = GetPage(type);
    for (int i = 0; page && i < pageScrollHandler->totalNumPanels(); ++i) {
        if (pageScrollHandler->GetPanelByIndex(i) == page->object) return i;
    }
    return -1;
}
bool MainDialog::isChangingPage() const {
    return pageScrollHandler->isChangingPage();
}

bool MainDialog::SetPage(MainDialogPageType newPageType, Action onChangeComplete) {
    const Ref<MainDialogPage> page = GetPage(newPageType);
    if (newPageType == currentPageType || !page) {
        onChangeComplete();
        return false;
    }
    const MainDialogPage* old = GetCurrentPage();
    if (old && !old->CanChangePage()) return false;
    LeaveCurrentPage();
    page->SetPageActiveState(true);
    const int from = GetPageIndex(currentPageType), to = GetPageIndex(newPageType);
    for (const auto& [type, passed] : pages) {  // pages in between are seen on the way
        const int index = GetPageIndex(type);
        if (from >= 0 && index > std::min(from, to) && index < std::max(from, to)) passed->SetPageVisibility(true);
    }
    m_NavigationBar->SetPageWithoutCallbacks(newPageType);
    pageScrollHandler->ScrollToPanel(to, Action(this, [this, page, onChangeComplete] {
                                         ShowOnlyPage(page.get());
                                         onChangeComplete();
                                     }));
    AfterPageChange(newPageType);
    return true;
}

void MainDialog::SetPageImmediate(MainDialogPageType newPageType) {
    MainDialogPage* page = GetPage(newPageType);
    const MainDialogPage* old = GetCurrentPage();
    if (!page || (old && !old->CanChangePage())) return;
    LeaveCurrentPage();
    ShowOnlyPage(page);
    page->SetPageActiveState(true);
    m_NavigationBar->Init(newPageType, [this](MainDialogPageType clicked) { return SetPage(clicked); });
    pageScrollHandler->ScrollToPanel(GetPageIndex(newPageType), true);
    AfterPageChange(newPageType);
}

void MainDialog::ShowOnlyPage(const MainDialogPage* shown) {
    for (const auto& [type, page] : pages) page->SetPageVisibility(page.get() == shown);
}
void MainDialog::LeaveCurrentPage() {
    if (MainDialogPage* old = GetCurrentPage()) old->SetPageActiveState(false);
}
void MainDialog::AfterPageChange(MainDialogPageType newPageType) {
    currentPageType = newPageType;
    UpdateDisplayedCurrencyTypes(*GetCurrentPage());
    m_MetaGameManager->SetMainDialogPage(newPageType);
    globalContext->dialogQueue->SetPage(newPageType);
    RefreshNotifications();
    globalContext->analyticsHelper->SurveyCheckShowButton(false, false);
}

Routine MainDialog::WaitForPageChange(Action onComplete) {
    while (isChangingPage()) co_await NextFrame{};
    onComplete();
}

// ---- What all pages share

void MainDialog::RefreshNotifications() {
    m_MainMenu->RefreshNotifications();
    for (const auto& opener : dialogOpeners) {
        if (opener) opener->Refresh();
    }
}
void MainDialog::SetUserInteractionEnabled(bool interactable) {
    interactionCanvasGroup->catchesTouches = interactable;
}
void MainDialog::OnDialogShown(bool isShowingPopups) {
    SetUserInteractionEnabled(!isShowingPopups);
}
void MainDialog::ShowMessage(const std::string& message) {
    messageDisplayer->ShowMessage(message);
}
void MainDialog::GoToShop(CurrencyType type) {
    UIDialog* map = globalContext->rootUI->GetDialog(GameConfigConstants::WorldMapDialogID);
    if (map && !map->object->IsBelow(*object)) map->Close();  // it covers the shop, unless it lies on the land's page
    SetPage(MainDialogPageType::Shop);
    if (MainDialogPage* page = GetPage(MainDialogPageType::Shop)) page->GoToSection(type);
    if (CurrentPageType() == MainDialogPageType::Shop) return;
    // The current page cannot be left yet: the shop's button waits until it can.
    const NavigationBarButton* shop = m_NavigationBar->GetButtonByType(MainDialogPageType::Shop);
    if (shop) shop->Button().onClick();
}
