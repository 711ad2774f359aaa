// The gallery's lists: content/ui/Samples/Gallery/Lists.ui.
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "ui/widgets/lists/DelayedListElementAdder.h"
#include "ui/widgets/lists/UIListElement.h"

class ExpandableUIIconList;
class ListItemAnimator;
class ListStates;
class LongList;

struct GalleryPlayer {
    int rank = 0;
    std::string name, portrait;
};

class GalleryPlayerRow final : public UIListElement<GalleryPlayer> {
    UI_COMPONENT(GalleryPlayerRow, UIListElement<GalleryPlayer>)
public:
    std::string id() const override { return item()->name; }

protected:
    void OnInit() override;
    std::string GetLabelText() const override { return item()->name; }

private:
    Ref<Image> portrait;
    Ref<Text> rankText, starsText;
};

class GalleryPrize final : public UIListElement<int> {
    UI_COMPONENT(GalleryPrize, UIListElement<int>)
public:
    std::string id() const override { return std::to_string(*item()); }

protected:
    void OnInit() override;
    std::string GetLabelText() const override { return id(); }

private:
    Ref<Image> icon;
};

class ListsGallery final : public Component {
    UI_COMPONENT(ListsGallery, Component)
protected:
    void OnCreated() override;
    void OnStart() override { Load(); }

private:
    Ref<CustomButton> topButton, endButton;
    Ref<ListStates> players;
    Ref<LongList> playerRows;
    Ref<Text> clickedText;
    Ref<Object> prizeParent, comingRows;
    Template<GalleryPrize> prizeTemplate;
    Template<ListItemAnimator> comingRowTemplate;
    Ref<ExpandableUIIconList> icons;

    void Load();
    void OnEmptyClicked();
    void OnFailClicked();
    void OnOwnClicked();
    void OnAddClicked();
    void OnRemoveClicked();
    void OnCloseClicked() { object->Destroy(); }
    void OnPlayerClicked(const std::string& name);
    void FillRow(Object& row, int index);
    void FillPrize(GalleryPrize& prize);
    Routine ShowPlayers();

    struct Running {
        RoutineHandle loading;
        std::unique_ptr<DelayedListElementAdder<GalleryPrize>> prizes;
    };
    Fresh<Running> run;
};
