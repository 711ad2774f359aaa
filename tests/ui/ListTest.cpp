// Lists: which rows there are, how much room is kept for the others, and where they scroll to.
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "social/ChatList.h"
#include "tests/ui/WidgetRun.h"
#include "ui/widgets/lists/AutoScroller.h"
#include "ui/widgets/lists/DelayedListElementAdder.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"
#include "ui/widgets/lists/ObjectPool.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/lists/UIListElement.h"

namespace {

class FilledTestList : public Component {
    UI_COMPONENT(FilledTestList, Component)
public:
    Ref<Object> rows;
    Template<Text> rowTemplate;
};
UI_TEMPLATE(FilledTestList, rows, rowTemplate)

class TestRow : public UIListElement<int> {
    UI_COMPONENT(TestRow, UIListElement<int>)
public:
    std::string id() const override { return std::to_string(*item()); }
    int clicks = 0;

protected:
    void OnButtonClicked() override { ++clicks; }
    std::string GetLabelText() const override { return "row " + id(); }
    std::string GetEmptyLabelText() const override { return "free"; }
};
UI_TEMPLATE(TestRow)

class ListTest : public WidgetRun {
protected:
    // A window of 400 x 500.
    FilledTestList* ShowFilledList() {
        return Show<FilledTestList>(R"(FilledTestList 400x500 at=bottomleft
  scroll
    rows: column pad=0,10,0,20
      rowTemplate: template
        text "row" *x100
)");
    }
    static std::vector<Ref<Text>> TextsIn(Object& object) {
        std::vector<Text*> found;
        object.CollectInChildren(found, true);
        return {found.begin(), found.end()};
    }
};

TEST_F(ListTest, ItemsAreReusedInOrder) {
    auto* column = Show<LayoutGroup>("column 400x600\n  text \"a\"\n  text \"b\" hidden\n  text \"c\"\n");
    std::vector<Ref<Text>> given = TextsIn(*column->object);
    const std::vector<Ref<Text>> before = given;
    ScrollItemManager<Text> items(given);
    EXPECT_EQ(items.numActiveItems(), 3) << "whether they are hidden or not";

    items.GetScrollItems(1);
    EXPECT_TRUE(given[0]->object->IsActive());
    EXPECT_FALSE(given[2]->object->IsActive());
    items.GetScrollItems(5);
    ASSERT_EQ(given.size(), 5u) << "the caller's own list grows";
    EXPECT_EQ(std::vector(given.begin(), given.begin() + 3), before);
    EXPECT_TRUE(given[1]->object->IsActive());
    EXPECT_EQ(given[4]->GetText(), "c") << "a copy of the last one";
    EXPECT_EQ(given[4]->object->Parent(), column->object);
    items.HideAll();
    EXPECT_EQ(items.numActiveItems(), 0);
    EXPECT_EQ(items.items().size(), 5u);
    items.DestroyAll();
    EXPECT_THROW(items.GetScrollItems(1), std::out_of_range);
    EXPECT_EQ(items.numActiveItems(), 0);
}

// When the first row goes, the others move up into the same objects.
TEST_F(ListTest, WhoeverGoesOnTappingPressesNoOtherRow) {
    auto* column = Show<LayoutGroup>("column 400x400\n  CustomButton 400x100\n    text style=body\n");
    std::vector<Ref<CustomButton>> rows{column->object->GetInChildren<CustomButton>()};
    std::string paid;
    const auto show = [&](const std::vector<std::string>& names) {
        ShowEach(rows, names, [&](CustomButton& row, const std::string& name) {
            row.object->GetInChildren<Text>()->SetText(name);
            row.SetAction(Unowned([&paid, name] { paid += name; }));
        });
    };
    const auto tap = [&] {
        Press(*rows[0]->object);
        Release(*rows[0]->object);
    };
    show({"Ada", "Ben", "Cleo"});
    Steps(8);
    tap();
    show({"Ben", "Cleo"});
    Steps(2);
    tap();
    EXPECT_EQ(paid, "Ada");
    Steps(4);
    tap();
    EXPECT_EQ(paid, "AdaBen");
}

TEST_F(ListTest, APoolGivesHiddenObjectsAgain) {
    Object& parent = *Show<LayoutGroup>("column 400x600\n")->object;
    ObjectPool<Text> pool([&] { return parent.AddChild("marker")->Add<Text>(); });
    pool.Get();
    Text* second = pool.Get();
    pool.Get();
    second->object->SetActive(false);
    EXPECT_EQ(pool.GetNumActiveObjects(), 2);
    EXPECT_EQ(pool.Get(), second);
    pool.Get();
    EXPECT_EQ(pool.GetNumActiveObjects(), 4);
}

TEST_F(ListTest, RowsComeAsFarAsTheListIsScrolledAndItKeepsItsLength) {
    auto* list = ShowFilledList();
    int filled = 0;
    const auto fill = [&filled](Text& row) { row.SetText(std::to_string(++filled)); };
    DelayedListElementAdder<Text> adder(list->rowTemplate, *list->rows, 30, *list, {list, fill}, 4, true);
    const auto padding = [list] { return list->rows->Get<LayoutGroup>()->Padding().bottom; };
    EXPECT_EQ(padding(), 20 + 30 * 100);
    Steps(8);
    EXPECT_EQ(filled, 8) << "five are to be seen, and four come at once";
    EXPECT_EQ(padding(), 20 + 22 * 100);
    EXPECT_EQ(list->rows->Size().y, 10 + 30 * 100 + 20);

    auto* scroll = list->object->GetInChildren<ScrollView>();
    scroll->SetContentPosition({0, 600});
    Steps(8);
    EXPECT_EQ(filled, 12);
    EXPECT_EQ(list->rows->Size().y, 10 + 30 * 100 + 20);
    scroll->SetContentPosition({0, 2530});
    Steps(30);
    EXPECT_TRUE(adder.allElementsAdded());
    EXPECT_EQ(padding(), 20);
}

TEST_F(ListTest, ARestartFillsTheSameRowsAnew) {
    auto* list = ShowFilledList();
    std::vector<Text*> filled;
    const auto fill = [&filled](Text& row) { filled.push_back(&row); };
    DelayedListElementAdder<Text> adder(list->rowTemplate, *list->rows, 5, *list, {list, fill}, 4, true);
    std::vector<size_t> counts;
    for (int i = 0; i < 3; ++i) {
        Steps(1);
        counts.push_back(filled.size());
    }
    EXPECT_EQ(counts, (std::vector<size_t>{3, 4, 5})) << "a batch is no more than half of what is left";

    const std::vector<Text*> first = std::exchange(filled, {});
    first[1]->object->Destroy();
    adder.RefreshListAtEndOfFrame();
    Steps(1);
    EXPECT_EQ(adder.listElements().size(), 4u);
    adder.ClearAllAndRestart(2);
    EXPECT_TRUE(filled.empty()) << "they come a few at a time again, as do new ones";
    EXPECT_FALSE(first[0]->object->IsActive());
    Steps(4);
    EXPECT_EQ(filled, (std::vector<Text*>{first[0], first[2]}));
    EXPECT_FALSE(first[3]->object->IsActive());
    EXPECT_EQ(list->rows->Size().y, 10 + 2 * 100 + 20);
    adder.ClearAllAndRestart(0);
    Steps(1);
    EXPECT_EQ(list->rows->Size().y, 10 + 20) << "no room is kept for nobody";
}

TEST_F(ListTest, RowsAreFilledAlsoAfterOthersHaveGone) {
    auto* list = ShowFilledList();
    int filled = 0;
    const auto fill = [&filled](Text& row) { row.SetText(std::to_string(++filled)); };
    DelayedListElementAdder<Text> adder(list->rowTemplate, *list->rows, 20, *list, {list, fill}, 4, true);
    Steps(4);
    EXPECT_EQ(filled, 8);
    for (int i : {1, 2}) adder.listElements()[static_cast<size_t>(i)]->object->Destroy();
    adder.RefreshListAtEndOfFrame();
    list->object->GetInChildren<ScrollView>()->SetContentPosition({0, 2000});
    Steps(20);
    EXPECT_EQ(filled, 20);
}

TEST_F(ListTest, ARowTellsWhoWasClicked) {
    auto* row = Show<TestRow>("TestRow 300x100 at=center\n  button: button sprite=row\n    labelText: text\n");
    const Text& label = *row->object->GetInChildren<Text>();
    std::string clicked;
    row->Init(7);
    EXPECT_EQ(label.GetText(), "row 7");
    Tap(*row->object);
    EXPECT_EQ(row->clicks, 1);

    row->Init(8, TestRow::OnClick(row, [&](const std::string& id) { clicked += id; }));
    Tap(*row->object);
    row->Init(9, TestRow::OnClickWithElement(row, [&](const std::string&, auto&) { clicked += "not me"; }));
    Tap(*row->object);
    EXPECT_EQ(clicked, "89") << "the first kind of callback goes first";
    row->InitEmpty();
    EXPECT_EQ(label.GetText(), "free");
    Tap(*row->object);
    EXPECT_EQ(row->clicks, 3);
}

TEST_F(ListTest, RowsGrowIntoTheirPlaceAndShrinkOutOfIt) {
    auto* row = Show<ListItemAnimator>("column 400x600\n  ListItemAnimator *x100\n    graphicsRoot: box 10x10\n");
    const Object& graphics = *row->graphicsRoot.get();
    std::string done;
    const auto note = [&](const char* what) { return Action::Unowned([&done, what] { done += what; }); };
    row->Appear(note("never hidden "));
    row->Disappear(0.25f, false, note("gone "));
    Steps(1);
    EXPECT_EQ(row->object->Size().y, 100);
    EXPECT_TRUE(graphics.IsActive());
    Steps(4);
    EXPECT_LT(row->object->Size().y, 100);
    EXPECT_FALSE(graphics.IsActive());
    Steps(4);
    EXPECT_EQ(row->object->Size().y, 0);
    row->Appear(note("back "));
    Steps(2);
    const float grown = row->object->Size().y;
    EXPECT_GT(grown, 0);
    row->object->SetActive(false);
    row->object->SetActive(true);
    EXPECT_EQ(row->object->Size().y, 100) << "not stuck half way";
    EXPECT_TRUE(graphics.IsActive());
    row->Disappear(0, true, note("destroyed"));
    Steps(8);
    EXPECT_EQ(done, "gone back destroyed");
}

// The tab or popup is closed while a row leaves, and the row is gone when it opens again.
TEST_F(ListTest, RowsThatLeaveStayAwayWhenTheListIsHidden) {
    const struct {
        const char* what;
        std::function<void(ListItemAnimator&)> leave;
        bool destroyed;
    } cases[] = {
        {"at once, while it still grew",
         [&](auto& row) {
             row.DisappearImmediate();
             row.Appear();
             Steps(1);
             row.DisappearImmediate();
         },
         false},
        {"in a second", [](auto& row) { row.Disappear(1, false, {}); }, false},
        {"for good", [](auto& row) { row.Disappear(1, true, {}); }, true},
    };
    for (const auto& one : cases) {
        auto* column = Show<LayoutGroup>("column 400x600\n  ListItemAnimator *x100\n    graphicsRoot: box 10x10\n");
        const Ref<ListItemAnimator> row = column->object->GetInChildren<ListItemAnimator>();
        one.leave(*row);
        column->object->SetActive(false);
        Steps(1);
        column->object->SetActive(true);
        Steps(1);
        EXPECT_EQ(!row, one.destroyed) << one.what;
        if (!row) continue;
        EXPECT_EQ(row->object->Size().y, 0) << one.what;
        EXPECT_FALSE(row->graphicsRoot.get()->IsActive()) << one.what;
    }
}

TEST_F(ListTest, ScrollsToElementsAndEnds) {
    std::string text = "scroll+AutoScroller 400x500 at=bottomleft padding=0,20\n  column\n";
    for (int i = 0; i < 20; ++i) text += "    box *x100\n";
    auto* scroller = Show<AutoScroller>(text);
    auto* scroll = scroller->object->Get<ScrollView>();
    const auto row = [&](int index) -> const Object& {
        return *scroll->Content()->Children()[static_cast<size_t>(index)];
    };
    const struct {
        const char* what;
        std::function<void(bool immediate)> move;
        float position;
    } cases[] = {
        {"up to the lower margin", [&](bool now) { scroller->SnapToElement(row(7), now); }, 320},
        {"in view already", [&](bool now) { scroller->SnapToElement(row(5), now); }, 320},
        {"down to the upper margin", [&](bool now) { scroller->SnapToElement(row(1), now); }, 80},
        {"in the middle", [&](bool now) { scroller->CenterElement(row(10), now); }, 780},
        {"the last one, as far as there is something", [&](bool now) { scroller->CenterElement(row(19), now); }, 1500},
        {"the first one", [&](bool now) { scroller->SnapToElement(row(0), now); }, 0},
        {"its end", [&](bool) { scroller->ScrollToBottom(); }, 1500},
        {"what is higher than the view", [&](bool now) { scroller->CenterElement(*scroll->Content(), now); }, 0},
        {"its end again", [&](bool) { scroller->ScrollToBottom(); }, 1500},
        {"its start", [&](bool) { scroller->ScrollToTop(); }, 0},
    };
    for (const bool immediate : {true, false}) {
        for (const auto& one : cases) {
            one.move(immediate);
            for (int i = 0; i < 60; ++i) {
                const float position = scroll->ContentPosition().y;
                EXPECT_TRUE(position > -0.1f && position < 1500.1f) << one.what << ", beyond its ends: " << position;
                Steps(1, 1 / 64.0);
            }
            EXPECT_NEAR(scroll->ContentPosition().y, one.position, 0.01f) << one.what << immediate;
        }
    }
    scroller->ScrollToBottom();
    Steps(3, 1 / 64.0);
    scroll->SetContentPosition({0, 200});  // as a finger does
    Steps(60, 1 / 64.0);
    EXPECT_EQ(scroll->ContentPosition().y, 200);
}

TEST_F(ListTest, ALongListHasOnlyTheRowsInView) {
    auto* list = Show<LongList>(R"(scroll 400x500 at=bottomleft
  LongList gap=10
    rowTemplate: template
      text "" *x90
)");
    const auto fill = [](Object& row, int index) { row.Get<Text>()->SetText(std::to_string(index)); };
    list->Show(1000, {list, fill});
    Steps(1);
    auto* scroll = list->object->GetInParents<ScrollView>();
    const auto seen = [&] {  // from top to bottom
        std::map<float, std::string> texts;
        for (const auto& text : TextsIn(*list->object)) {
            const Rect rect = text->object->WorldRect();
            if (text->object->IsActive() && rect.min.y < 500 && rect.max.y > 0) texts[-rect.min.y] = text->GetText();
        }
        std::string all;
        for (const auto& [place, text] : texts) all += text + " ";
        return all;
    };
    EXPECT_EQ(seen(), "0 1 2 3 4 ");
    for (const float position : {150.f, 50'030.f, 400.f}) {
        scroll->SetContentPosition({0, position});
        Steps(1);
    }
    EXPECT_EQ(seen(), "4 5 6 7 8 ");
    list->ScrollToRow(999);
    Steps(1);
    EXPECT_EQ(seen(), "995 996 997 998 999 ");
    EXPECT_LT(list->object->Children().size(), 10u);
    list->Show(2, {list, fill});
    Steps(20);
    EXPECT_EQ(seen(), "0 1 ") << "a shorter list comes back into view";
}

TEST_F(ListTest, OneOfFourStatesIsShown) {
    auto* states = Show<ListStates>("filledList none=\"Nobody\" 400x600 at=center\n  column\n    text \"row\"\n");
    const auto shown = [&] {
        std::string all;
        for (const char* part : {"waiting", "rows", "none", "failed"}) {
            if (states->object->Find(part)->IsActive()) all += part;
        }
        return all;
    };
    EXPECT_EQ(shown(), "waiting");
    states->ShowRows(3);
    EXPECT_EQ(shown(), "rows");
    states->ShowRows(0);
    EXPECT_EQ(shown(), "none");
    int tries = 0;
    states->ShowFailed({states, [&] { ++tries; }});
    EXPECT_EQ(shown(), "failed");
    Tap(*states->object->Find("tryAgainButton"));
    EXPECT_EQ(tries, 1);
    EXPECT_EQ(shown(), "waiting");
}

TEST_F(ListTest, AnIconListIsAsHighAsWhatItShows) {
    auto* list = Show<ExpandableUIIconList>(R"(column 400x1900
  ExpandableUIIconList 100x10
    container: column gap=10 pad=0,5
      box 100x100
      box 100x100
      box 100x100
      box 100x100
      box 100x100
    buttonCanvasGroup: group 100x50 at=bottom
      expandButton: button sprite=row
)");
    const auto icon = [&](int index) { return list->iconParent().Children()[static_cast<size_t>(index)].get(); };
    list->RefreshSize();
    EXPECT_EQ(list->object->Size().y, 2 * 100 + 50 + 10 + 10);
    EXPECT_TRUE(list->IsIconIndexHidden(2));
    EXPECT_FALSE(list->IsIconIndexHidden(1));
    const CustomButton& button = *list->ButtonParent().Find("expandButton")->Get<CustomButton>();
    list->Expand();
    EXPECT_FALSE(button.IsInteractable()) << "not while it opens";
    Steps(10);
    EXPECT_TRUE(button.IsInteractable());
    EXPECT_EQ(list->object->Size().y, 5 * 100 + 50 + 40 + 10);
    list->ToggleExpansion();
    Steps(10);
    EXPECT_EQ(list->object->Size().y, 2 * 100 + 50 + 10 + 10) << "the button that opens it closes it, too";
    list->Expand();
    Steps(10);

    list->PreventClosing();
    list->ToggleExpansion();
    EXPECT_TRUE(list->expanded());
    const auto letsTouchesThrough = [&](int index) {
        const auto* group = icon(index)->Get<Group>();
        return group && !group->catchesTouches;
    };
    EXPECT_FALSE(letsTouchesThrough(1));
    EXPECT_TRUE(letsTouchesThrough(2)) << "the player is busy with what it covers";
    list->AddPendingClose();
    EXPECT_TRUE(list->CancelClose());
    Steps(4);
    EXPECT_TRUE(list->expanded());
    list->AddPendingClose();
    Steps(4);
    EXPECT_FALSE(list->expanded());
    EXPECT_FALSE(letsTouchesThrough(2));

    icon(0)->SetActive(false);
    icon(1)->SetActive(false);
    list->RefreshSize();
    EXPECT_EQ(list->object->Size().y, 3 * 100 + 50 + 20 + 10) << "three need no button";
    EXPECT_FALSE(button.IsInteractable());
    for (int i = 2; i < 5; ++i) icon(i)->SetActive(false);
    list->RefreshSize();
    EXPECT_FALSE(list->object->IsActive());
}

struct ChatListTest : WidgetRun {
    ChatList* ShowChat() {  // with empty rows
        auto* chat = Show<ChatList>(R"(scroll 400x500 at=bottomleft
  ChatList+column *x at=bottom
    timeSeperatorPrefab: template
      timeMarker
)");
        std::vector<std::string> mistakes;
        const auto row = Templates::Build("row", "box *x100", mistakes);
        chat->Init(context, 5, {chat, [row](const ChatLine&, Object& parent) { Instantiate(*row, &parent); }});
        return chat;
    }
};

TEST_F(ChatListTest, WhoReadsFurtherUpStaysThereUntilTheySaySomething) {
    ChatList* chat = ShowChat();
    chat->Show(std::vector<ChatLine>(20, {.timeMs = clockMs}));
    Steps(20);
    auto* scroll = chat->object->GetInParents<ScrollView>();
    const auto say = [&](bool isOwn) {
        chat->Append({.timeMs = clockMs}, isOwn);
        Steps(2);
        return scroll->ContentPosition().y;
    };
    EXPECT_EQ(say(false), 0) << "who stands at the end follows the talk";
    scroll->SetContentPosition({0, -700});
    const Ref<Object> read = chat->object->Children()[8];
    const float place = read->WorldRect().Center().y;
    EXPECT_LT(say(false), -700);
    EXPECT_NEAR(read->WorldRect().Center().y, place, 0.5);
    EXPECT_EQ(say(true), 0);

    const auto count = [&] { return chat->object->Children().size(); };
    const size_t before = count();
    for (int i = 0; i < 2; ++i) {
        chat->Append({.timeMs = clockMs + 360'000}, true);
        EXPECT_EQ(count(), before + 2) << "the time stands above it";
        chat->Remove(*chat->object->Children().back());
        EXPECT_EQ(count(), before);
    }
}

TEST_F(ChatListTest, AMarkerTellsWhenTheLastMessageBelowItWasWritten) {
    ChatList* chat = ShowChat();
    const auto show = [&](const std::vector<int>& minutes) {
        std::vector<ChatLine> lines;
        for (const int minute : minutes) lines.push_back({.timeMs = clockMs + minute * 60'000});
        chat->Show(std::move(lines));
        Steps(2);
        std::vector<std::string> seen;  // times, and for each message nothing
        for (const auto& child : chat->object->Children()) {
            const Text* time = child->GetInChildren<Text>();
            seen.push_back(time ? time->GetText() : "");
        }
        return seen;
    };
    const std::string first = show({0})[0], last = show({9})[0];
    EXPECT_EQ(show({0, 4, 9}), (std::vector<std::string>{first, "", last, "", ""}));
}

}  // namespace
