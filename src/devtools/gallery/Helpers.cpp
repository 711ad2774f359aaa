#include "devtools/gallery/Helpers.h"

#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/SmallAnimators.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/displays/TextRecords.h"
#include "ui/widgets/layout/Followers.h"
#include "ui/widgets/layout/SizeMatchers.h"
#include "ui/widgets/lists/ScrollRectNested.h"
#include "ui/widgets/looks/ColorChangers.h"

UI_TEMPLATE(HelpersGallery)
UI_CALLS(HelpersGallery, OnCloseClicked)
UI_TEMPLATE(SizesExhibit, breathing, matcher, restrictor, card, sizeText)
UI_TEMPLATE(RowsExhibit, page, itemTemplate)
UI_CALLS(RowsExhibit, OnMoreClicked, OnFewerClicked)
UI_TEMPLATE(PaintExhibit, changers, label)
UI_TEMPLATE(FleetExhibit, fleet, ships, harbour, placeText)
UI_CALLS(FleetExhibit, OnSailClicked)
UI_TEMPLATE(SkyExhibit, sky, clearButton)

void SizesExhibit::OnCreated() {
    matcher->referenceObject = card;
    restrictor->transform1 = breathing->object;
    restrictor->transform2 = card;
    breathing->onSizeChanged.Add<&SizesExhibit::OnSizeChanged>(this);
}
void SizesExhibit::OnSizeChanged() {
    restrictor->RefreshSize();
    sizeText->SetText(std::to_string(std::lround(breathing->object->Size().x)) + " wide");
}

void RowsExhibit::OnCreated() {
    OnMoreClicked();
}
void RowsExhibit::OnMoreClicked() {
    itemTemplate.Instantiate(page->itemParent.get());
}
void RowsExhibit::OnFewerClicked() {
    const auto rows = page->itemParent->Children();
    if (!rows.empty()) rows.back()->Destroy();
}

void PaintExhibit::OnCreated() {
    label->SetText("Nothing is painted");
    for (const auto& changer : changers) {
        changer->object->Get<ClickEventTrigger>()->onPointerClick.Add({this, [this, changer] { OnTapped(changer); }});
    }
}
void PaintExhibit::OnTapped(Ref<ObjectColorChanger> changer) {
    if (painted) painted->ResetColor();
    painted = changer == painted ? nullptr : changer;
    if (painted) painted->UseAlternateColor();
    label->SetText(painted ? "Fresh paint!" : "Nothing is painted");
}

void FleetExhibit::OnCreated() {
    constexpr const char* kCargo[] = {"coin", "gem", "star"};
    for (size_t i = 0; i < ships.size(); ++i) ships[i]->image->SetSprite(Sprites::Find(kCargo[i]));
}
void FleetExhibit::OnFrame(float) {
    const float way = ships[0]->object->GetInChildren<UIPositionReporter>()->localPosition.x;
    placeText->SetText(std::to_string(std::lround(way)) + " far");
}
void FleetExhibit::OnSailClicked() {
    isAway = !isAway;
    for (int i = 0; i < fleet->ListSize(); ++i) {
        const Vec2 home = ships[static_cast<size_t>(i)]->object->WorldRect().Center();
        const Vec2 away{harbour->WorldRect().Center().x, home.y};
        fleet->GetPositionAnimator(i)->AnimatePosition(isAway ? away : home, 0.6f + 0.2f * static_cast<float>(i));
    }
}

void SkyExhibit::OnCreated() {
    clearButton->SetAction<&SkyExhibit::OnClearClicked>(this);
}
void SkyExhibit::OnClearClicked() {
    clearButton->SetInteractable(false);
    sky->Destroy();
}
