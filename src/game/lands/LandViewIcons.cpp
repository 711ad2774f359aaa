// Targets and places to dig on a land.
#include <cmath>

#include "engine/ui/Widgets.h"
#include "game/lands/LandItemView.h"
#include "game/lands/LandView.h"

namespace {
constexpr float kTargetDelay = 0.5f, kBetweenTargets = 0.085f, kDigDelay = 0.5f;  // seconds
constexpr float kDigIconSize = 0.8f;
}  // namespace

void LandView::UseIconTemplate(const Object& iconTemplate) {
    if (featureIconPrefab.get() == &iconTemplate) return;
    featureIcons.DestroyAll();
    if (noFeatureIcon) noFeatureIcon->object->Destroy();
    featureIconPrefab = &iconTemplate;
    featureIcons = ScrollItemManager<LandFeatureIcon>([this] { return CreateIcon(); });
}
LandFeatureIcon* LandView::CreateIcon() {
    auto* icon = Instantiate<LandFeatureIcon>(*featureIconPrefab, landFeatureIconParent.get());
    icon->SetLandBackground(*landFeatureParent);
    return icon;
}

// ---- Targets

void LandView::ShowLandFeatureIcons(const Object& iconTemplate, Callback<const std::string&> onClicked,
                                    TargetIconOptions options) {
    UseIconTemplate(iconTemplate);
    showingIcons.Stop();
    const std::vector<Ref<LandFeatureView>> features = FeaturesToMark(options.showIconsOnNoFeatures);
    featureIcons.GetScrollItems(static_cast<int>(features.size()));
    if (noFeatureIcon) noFeatureIcon->object->SetActive(false);
    if (features.empty()) {
        if (options.showIconIfEmpty) ShowNoFeatureIcon(std::move(onClicked));
        return;
    }
    for (size_t i = 0; i < features.size(); ++i) {
        LandFeatureIcon& icon = *featureIcons.items()[i];
        const Ref<LandFeatureView> feature = features[i];
        PlaceTargetIcon(icon, *feature);
        const auto choose = [this, &icon, feature, onClicked, options] {
            if (options.shakeLandFeatureOnClicked) feature->VibrateFeature();
            onClicked(feature->FeatureId());
            HideOtherIcons(icon);
        };
        icon.SetListener({this, choose});
        icon.object->SetActive(false);
    }
    showingIcons = StartRoutine(ShowIconsOneByOne());
}

std::vector<Ref<LandFeatureView>> LandView::FeaturesToMark(bool unbuiltToo) const {
    std::vector<Ref<LandFeatureView>> marked = landFeatureViews;
    if (!unbuiltToo) std::erase_if(marked, [](const auto& view) { return view->CurrentLevelNumber() < 0; });
    return marked;
}

Routine LandView::ShowIconsOneByOne() {
    co_await Wait{kTargetDelay};
    for (int i = 0; i < featureIcons.numActiveItems(); ++i) {
        featureIcons.items()[i]->object->SetActive(true);
        co_await Wait{kBetweenTargets};
    }
}

// Stays on the screen, and is smaller further up.
void LandView::PlaceTargetIcon(LandFeatureIcon& icon, const LandFeatureView& feature) const {
    const Vec2 screen = object->Root().WorldRect().Size();
    const float halfWidth = icon.object->WorldRect().Size().x / 2;
    Vec2 place = PlaceOf(feature).Center();
    place.x = std::clamp(place.x, halfWidth, screen.x - halfWidth);
    icon.object->SetWorldPosition(place);
    const float margin = place.y / screen.y * 0.5f * 0.8f;
    icon.ResizeTargetIconWithAnchorPoints({margin, margin}, {1 - margin, 1 - margin});
}

void LandView::ShowNoFeatureIcon(Callback<const std::string&> onClicked) {
    constexpr float kLarger = 1.3f, kMargin = 0.18f;
    if (!noFeatureIcon) {
        noFeatureIcon = CreateIcon();
        noFeatureIcon->object->SetSize(noFeatureIcon->object->Size() * kLarger);
        noFeatureIcon->ResizeTargetIconWithAnchorPoints({kMargin, kMargin}, {1 - kMargin, 1 - kMargin});
    }
    noFeatureIcon->object->SetActive(true);
    noFeatureIcon->object->SetWorldPosition(object->Root().WorldRect().Center());
    noFeatureIcon->SetListener({this, [onClicked] { onClicked(""); }});
}

void LandView::ChooseBuildingAt(Vec2 world) {
    const std::vector<Ref<LandFeatureView>> features = FeaturesToMark(false);
    const std::vector<Ref<LandFeatureIcon>> icons = GetAllLandFeatureIcons();
    if (icons.size() != features.size()) return;
    LandFeatureIcon* nearest = nullptr;
    float distance = 0;
    for (size_t i = 0; i < features.size(); ++i) {
        const Rect building = features[i]->object->WorldRect();
        const Vec2 way = building.Center() - world;
        const float away = std::hypot(way.x, way.y);
        if (!building.Contains(world) || !icons[i]->object->IsActive() || (nearest && away >= distance)) continue;
        nearest = icons[i].get();
        distance = away;
    }
    if (nearest) nearest->Choose();
}

void LandView::HideOtherIcons(const LandFeatureIcon& chosen) {
    for (const auto& icon : featureIcons.activeItems()) {
        if (icon.get() != &chosen) icon->Hide();
    }
}

// ---- Places to dig

void LandView::SetLight(Color light) {
    for (const auto& part : object->Children()) {
        if (part == landFeatureIconParent) continue;
        Group* group = part->Get<Group>();
        (group ? group : part->Add<Group>())->tint = light;
    }
}

void LandView::ShowRaidIconsOnRaidPoints(const Object& iconTemplate, Callback<LandFeatureIcon&> onClicked) {
    UseIconTemplate(iconTemplate);
    showingIcons.Stop();
    if (noFeatureIcon) noFeatureIcon->object->SetActive(false);
    for (const auto& hidden : hideDuringRaid) {
        if (hidden) hidden.get()->SetActive(false);
    }
    SetCompleteLandItemViewVisibility(false);
    showingIcons = StartRoutine(ShowRaidIcons(std::move(onClicked)));
}

Routine LandView::ShowRaidIcons(Callback<LandFeatureIcon&> onClicked) {
    co_await NextFrame{};
    for (const auto& view : landFeatureViews) view->StartRoutine(view->HideWithAnimation());
    co_await Wait{LandFeatureView::hideAnimationLength + kDigDelay};

    const LandTemplate& land = shownLand.Land();
    std::vector<const RaidPoint*> points;
    for (const RaidPoint& point : land.raidPoints) points.push_back(&point);
    std::stable_sort(points.begin(), points.end(),
                     [](const RaidPoint* a, const RaidPoint* b) { return a->y < b->y; });  // those behind first
    featureIcons.GetScrollItems(static_cast<int>(points.size()));
    const Vec2 picture = Pixels(land.width, land.height);
    const Vec2 iconSize{featureIconPrefab->Width().value, featureIconPrefab->Height().value};
    for (size_t i = 0; i < points.size(); ++i) {
        LandFeatureIcon& icon = *featureIcons.items()[i];
        icon.object->SetSiblingIndex(static_cast<int>(i));
        icon.SetSizeAndPosition(iconSize, kDigIconSize, picture, Pixels(points[i]->x, points[i]->y));
        icon.SetListener({this, [this, &icon, onClicked] {
                              onClicked(icon);
                              for (const auto& other : featureIcons.activeItems()) {
                                  if (other.get() != &icon) other->DisableInteraction();
                              }
                          }});
    }
}

// ---- While a shot flies or a spade digs

void LandView::FreezeLandFeatureIcons() {
    for (const auto& icon : featureIcons.activeItems()) icon->DisableInteraction();
}
void LandView::UnfreezeLandFeatureIcons() {
    for (const auto& icon : featureIcons.activeItems()) icon->EnableInteraction();
}
void LandView::HideLandFeatureIcons(bool animate) {
    showingIcons.Stop();
    if (animate) {
        for (const auto& icon : featureIcons.activeItems()) icon->Hide();
        if (noFeatureIcon) noFeatureIcon->Hide();
    } else {
        featureIcons.HideAll();
        if (noFeatureIcon) noFeatureIcon->object->SetActive(false);
    }
}
bool LandView::IsShowingLandFeatureIcons() const {
    return featureIcons.numActiveItems() > 0 || (noFeatureIcon && noFeatureIcon->object->IsActive());
}
std::vector<Ref<LandFeatureIcon>> LandView::GetAllLandFeatureIcons() const {
    const auto shown = featureIcons.activeItems();
    return {shown.begin(), shown.end()};
}
