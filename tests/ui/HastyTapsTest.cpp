// Players look at a button with a price, and their finger arrives a moment later. Meanwhile rows come, go, slide and
// change places. However often they tap, they pay once for what lay there when they looked, or nothing. If it has lain
// there for long enough, they always get it.
#include <random>

#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "tests/ui/WidgetRun.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/lists/LongList.h"
#include "ui/widgets/lists/ScrollItemManager.h"

namespace {

constexpr double kFrame = 1 / 64.0;
constexpr int kTouch = 5, kLongEnough = 42;  // frames

class HastyTapsTest : public WidgetRun {
protected:
    HastyTapsTest() {
        Aim::SetPriced([](const Object&) { return true; });
    }
    ~HastyTapsTest() override { Aim::SetPriced({}); }

    void Fill(CustomButton& row, const std::string& name) {
        row.object->GetInChildren<Text>(true)->SetText(name);
        row.SetAction(Unowned([this, name] { paid.push_back(name); }));
    }
    size_t Any(size_t size) { return random() % size; }
    void ChangeNames() {
        static const std::string kNames[] = {"Ada 5",  "Ben 10", "Cleo 20", "Dora 5", "Emil 80",
                                             "Fay 90", "Gus 10", "Hana 50", "Ivo 70", "June 20"};
        const std::string& name = kNames[Any(std::size(kNames))];
        if (names.size() > 3 && Any(2) == 0) {
            names.erase(names.begin() + static_cast<ptrdiff_t>(Any(names.size())));
        } else if (names.size() < 7 && !Contains(names, name)) {
            names.insert(names.begin() + static_cast<ptrdiff_t>(Any(names.size() + 1)), name);
        }
    }
    std::string NameAt(Vec2 place) {
        std::vector<CustomButton*> rows;
        app.GetScene().Root().CollectInChildren(rows);
        for (const CustomButton* row : rows) {
            if (row->object->WorldRect().Contains(place)) return row->object->GetInChildren<Text>()->GetText();
        }
        return {};
    }

    // Steps on, and lets the rows change now and then. Notes in each frame what lies at the place.
    void StepFrames(size_t count, Vec2 place) {
        for (; count > 0; --count) {
            if (framesUntilChange-- == 0) {
                changeRows();
                framesUntilChange = 24 + static_cast<int>(Any(120));
            }
            Steps(1, kFrame);
            seen.push_back(NameAt(place));
        }
    }
    void TapAt(Vec2 place) {
        app.Pointer().Down(1, place);
        StepFrames(kTouch, place);
        app.Pointer().Up(1, place);
    }
    // Whether it lay there all the time before the last tap and during it.
    bool LayThereForLong(const std::string& name) const {
        return std::all_of(seen.end() - kTouch - kLongEnough, seen.end(),
                           [&](const std::string& each) { return each == name; });
    }
    void Play(std::function<void()> change) {
        changeRows = std::move(change);
        framesUntilChange = 0;
        int taken = 0;
        for (int round = 0; round < 600; ++round) {
            const Vec2 place{200, 150 + 100 * static_cast<float>(Any(5))};
            const bool isHasty = Any(2) == 0;
            const size_t fromLookToTouch = 13 + Any(12);
            seen.clear();
            paid.clear();

            StepFrames(isHasty ? Any(20) : kLongEnough + Any(80), place);
            const size_t look = seen.size();
            StepFrames(fromLookToTouch, place);
            const std::string meant = seen[look];

            for (size_t taps = isHasty ? 1 + Any(5) : 1; taps > 0; --taps) {
                TapAt(place);
                if (taps > 1) StepFrames(5 + Any(14), place);
                if (seen.size() - look > kLongEnough) break;  // whoever still taps has looked again
            }

            if (paid.empty()) {
                EXPECT_TRUE(meant.empty() || isHasty || !LayThereForLong(meant)) << "nothing in place of " << meant;
            } else {
                EXPECT_EQ(paid, std::vector<std::string>{meant});
                ++taken;
            }
        }
        EXPECT_GT(taken, 20);
    }
    std::function<void()> changeRows;
    int framesUntilChange = 0;
    std::vector<std::string> seen;
    std::mt19937 random{1};
    std::vector<std::string> names{"Ada 5", "Ben 10", "Cleo 20", "Dora 5", "Emil 80"};
    std::vector<std::string> paid;
};

TEST_F(HastyTapsTest, RowsOfAList) {
    auto* column =
        Show<LayoutGroup>("column 400x700 at=bottomleft align=start\n  CustomButton 400x100\n    text style=body\n");
    std::vector<Ref<CustomButton>> rows{column->object->GetInChildren<CustomButton>()};
    Play([&] {
        ChangeNames();
        ShowEach(rows, names, [&](CustomButton& row, const std::string& name) { Fill(row, name); });
    });
}

TEST_F(HastyTapsTest, RowsOfALongList) {
    auto* list = Show<LongList>(R"(box 400x700 at=bottomleft
  scroll
    LongList
      rowTemplate: template
        CustomButton *x100
          text style=body
)");
    const auto fill = [this](Object& row, int index) {
        Fill(*row.Get<CustomButton>(), names[static_cast<size_t>(index)]);
    };
    Play([&] {
        ChangeNames();
        list->Show(static_cast<int>(names.size()), Unowned(fill));
    });
}

TEST_F(HastyTapsTest, RowsThatSlide) {
    Object& column = *Show<LayoutGroup>("column 400x700 at=bottomleft align=start\n")->object;
    std::vector<std::string> mistakes;
    const auto row = Templates::Build(
        "row", "ListItemAnimator *x100\n  graphicsRoot: CustomButton\n    text style=body\n", mistakes);
    std::vector<ListItemAnimator*> rows;
    int guests = 0;
    Play([&] {
        if (rows.size() > 3 && Any(2) == 0) {
            const auto gone = rows.begin() + static_cast<ptrdiff_t>(Any(rows.size()));
            (*gone)->Disappear(0, true, {});
            rows.erase(gone);
        } else if (rows.size() < 7) {
            rows.push_back(Instantiate(*row, &column)->Get<ListItemAnimator>());
            Fill(*rows.back()->object->GetInChildren<CustomButton>(), "Guest" + std::to_string(++guests));
            rows.back()->DisappearImmediate();
            rows.back()->Appear();
        }
    });
}

// Rows of lists are filled anew in place: "Send" stays, and the name beside it changes.
TEST_F(HastyTapsTest, WhatStandsBesideAButtonIsReadButNotWhatStandsOnAnother) {
    Object& row = *Show<LayoutGroup>(R"(row 600x100 at=bottomleft
  text style=body 200x100
  CustomButton 200x100
    text style=body
  CustomButton 200x100
    text style=body "Send"
)")
                       ->object;
    std::vector<Text*> texts;
    row.CollectInChildren(texts);
    Object& send = *texts[2]->object->Parent();
    int sent = 0;
    send.Get<CustomButton>()->SetAction(Unowned([&sent] { ++sent; }));
    for (Text* changed : {texts[0], texts[1]}) {
        Steps(16);
        changed->SetText("Ben");
        Steps(1, kFrame);
        Press(send);
        Release(send);
        EXPECT_EQ(sent, changed == texts[1]);
    }
}

TEST_F(HastyTapsTest, APopupThatComesByItself) {
    auto* price = Show<CustomButton>("box 400x700 at=bottomleft\n  CustomButton 400x100 at=center\n    text\n");
    Fill(*price, "500 coins");
    Play([price] { price->object->SetActive(!price->object->IsActive()); });
}

}  // namespace
