// A list of any length: only the rows in view exist, and each is filled anew as it comes into view. All are as high as
// the template. It is the content of a scroll view:
//
//     scroll
//       ranks: LongList gap=8
//         rowTemplate: template
//           RankRow *x140
//
//     ranks->Show(players.size(), Callback<Object&, int>::To<&LeaderboardPopup::FillRow>(this));
//     void LeaderboardPopup::FillRow(Object& row, int index) { row.Get<RankRow>()->Init(players[index]); }
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class LongList : public Component {
    UI_COMPONENT(LongList, Component)
public:
    void Show(int newCount, Callback<Object&, int> fill);
    void Refresh();                  // the data have changed: fills those in view again
    void ScrollToRow(int index);     // to the middle of the view, at once
    Object* RowAt(int index) const;  // null while it is out of view
    bool IsInView(int index) const;  // its middle, also before the row has come there

protected:
    void OnLateFrame(float seconds) override;

private:
    float Step() const { return rowTemplate.Prototype()->Height().value + gap; }
    void Place(Object& row, int index) const;

    Template<Object> rowTemplate;
    float gap = 0;

    struct Row {
        Ref<Object> object;
        int index = -1;  // of the data that it shows
    };
    struct Running {
        std::vector<Row> rows;  // that of an index is at index % rows.size()
        int count = 0;
        Callback<Object&, int> fill;
    };
    Fresh<Running> run;
};
