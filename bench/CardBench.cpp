// The album with all its sets, a page with nine cards, and both while a finger moves them.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "engine/ui/ScrollView.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardSetPopup.h"
#include "game/cards/CollectionDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/land_progress.h"
#include "ui/RootUI.h"

namespace {

constexpr double kFrame = 1.0 / 60;

void OwnEverything(GameRun& run) {
    PlayerCoreTO& core = *run.Context().player->coreInfo;
    core.landProgress->landNumber = 60;
    for (const CardSetTemplate& set : run.Context().Config().cardSets) {
        for (const auto& card : set.currencyTemplateIds) {
            PlayerCurrencyService().TopUpCurrency(core.lessUsedCurrencies, card, 2);
        }
    }
    run.Context().cardCache->LoadCardCache(core);
    run.Advance(1);
}

// Scrolls the list by a third of its height and back.
double ScrollingFrame(GameRun& run, Object& screen) {
    ScrollView& list = *screen.GetInChildren<ScrollView>();
    float place = 0;
    return Median(101, [&] {
        place = place > 600 ? 0 : place + 25;
        list.SetContentPosition({0, place});
        return Milliseconds([&] { run.GetApp().Step(kFrame); });
    });
}

void Cards() {
    GameRun run(NewGame());
    OpenScreen(run, "UI/MainDialog");
    OwnEverything(run);
    RootUI& rootUI = *run.Context().rootUI;
    double scrolling = 0;
    const double album = Median(11, [&] {
        CollectionDialog* dialog = nullptr;
        const double opened = Milliseconds([&] {
            dialog = rootUI.Open<CollectionDialog>();
            run.GetApp().Step(kFrame);
        });
        if (!dialog->GetFirstUnlockedCardSet()) throw std::runtime_error("the album shows no sets");
        run.Advance(1);
        if (scrolling == 0) scrolling = ScrollingFrame(run, *dialog->object);
        dialog->CloseImmediate();
        run.Advance(0.1);
        return opened;
    });
    const CardSetTemplate& set = *run.Context().Config().GetSortedCardSets()[1];
    const double page = Median(11, [&] {
        return Milliseconds([&] {
            rootUI.Open<CardSetPopup>(set, std::vector<std::string>(), Action());
            run.GetApp().Step(kFrame);
        });
    });
    Report("cards.album", album, "ms", 20);
    Report("cards.album_scrolling", scrolling, "ms", 1);
    Report("cards.set", page, "ms", 20);
}
const BenchGroup group("cards", Cards);

}  // namespace
