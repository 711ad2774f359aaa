#include "devtools/gallery/Lists.h"

#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/widgets/lists/AutoScroller.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(GalleryPlayerRow, portrait, rankText, starsText)
UI_TEMPLATE(GalleryPrize, icon)
UI_TEMPLATE(ListsGallery, topButton, endButton, players, playerRows, clickedText, prizeParent, comingRows,
            prizeTemplate, comingRowTemplate, icons)
UI_CALLS(ListsGallery, OnCloseClicked, Load, OnEmptyClicked, OnFailClicked, OnOwnClicked, OnAddClicked, OnRemoveClicked)

namespace {
constexpr int kPlayers = 1000, kOwnRank = 512, kPrizes = 200, kPrizesAtOnce = 4;

std::string TwoDigits(int number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}

GalleryPlayer PlayerAt(int index) {
    static const std::vector<std::string> names = {"Anna", "Ben", "Carla", "Dario", "Elif", "Finn", "Greta", "Hugo"};
    static const std::vector<std::string> places = {"of the Bay", "the Brave", "Saltbeard",    "Lind",
                                                    "Quick",      "Núñez",     "from the Mill"};
    const auto at = static_cast<size_t>(index);
    return {.rank = index + 1,
            .name = index + 1 == kOwnRank ? "You" : names[at * 5 % names.size()] + " " + places[at * 3 % places.size()],
            .portrait = "portrait_" + TwoDigits(1 + index % 9)};
}
}  // namespace

void GalleryPlayerRow::OnInit() {
    portrait->SetSprite(Sprites::Need(item()->portrait));
    rankText->SetText(std::to_string(item()->rank));
    starsText->SetText(std::to_string(9900 - item()->rank * 7));
    object->GetInChildren<Image>()->SetSprite(Sprites::Need(item()->rank == kOwnRank ? "row_me" : "row"));
}

void GalleryPrize::OnInit() {
    static const std::vector<const char*> icons = {"coin", "gem", "energy", "shield", "star", "spin"};
    icon->SetSprite(Sprites::Need(icons[static_cast<size_t>(*item()) % icons.size()]));
}

void ListsGallery::OnCreated() {
    auto* scroller = playerRows->object->Get<AutoScroller>();
    topButton->SetAction<&AutoScroller::ScrollToTop>(scroller);
    endButton->SetAction<&AutoScroller::ScrollToBottom>(scroller);
    for (int i = 0; i < 2; ++i) OnAddClicked();
    icons->RefreshSize();
    run.prizes = std::make_unique<DelayedListElementAdder<GalleryPrize>>(
        prizeTemplate, *prizeParent, kPrizes, *this, Callback<GalleryPrize&>::To<&ListsGallery::FillPrize>(this),
        kPrizesAtOnce, false);
}

// ---- A thousand players

void ListsGallery::Load() {
    run.loading.Stop();
    players->ShowWaiting();
    run.loading = StartRoutine(ShowPlayers());
}
Routine ListsGallery::ShowPlayers() {
    co_await Wait{0.8};
    players->ShowRows(kPlayers);
    playerRows->Show(kPlayers, Callback<Object&, int>::To<&ListsGallery::FillRow>(this));
}
void ListsGallery::FillRow(Object& row, int index) {
    row.Get<GalleryPlayerRow>()->Init(PlayerAt(index),
                                      Callback<const std::string&>::To<&ListsGallery::OnPlayerClicked>(this));
}
void ListsGallery::OnPlayerClicked(const std::string& name) {
    clickedText->SetText(name);
}

void ListsGallery::OnEmptyClicked() {
    run.loading.Stop();
    players->ShowRows(0);
}
void ListsGallery::OnFailClicked() {
    run.loading.Stop();
    players->ShowFailed(Action::To<&ListsGallery::Load>(this));
}
void ListsGallery::OnOwnClicked() {
    playerRows->ScrollToRow(kOwnRank - 1);
}

// ---- Prizes that come as one scrolls

void ListsGallery::FillPrize(GalleryPrize& prize) {
    prize.Init(run.prizes->numActiveElements(), Callback<const std::string&>::To<&ListsGallery::OnPlayerClicked>(this));
}

// ---- Rows that come and go

void ListsGallery::OnAddClicked() {
    comingRowTemplate.Instantiate(comingRows.get())->object->MoveToBack();
}
void ListsGallery::OnRemoveClicked() {
    std::vector<ListItemAnimator*> rows;
    comingRows->CollectInChildren(rows);
    for (ListItemAnimator* row : rows) {
        if (row->visible()) return row->Disappear(0, true, {});
    }
}
