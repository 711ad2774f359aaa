#include "shop/ShopSection.h"

#include "engine/ui/Widgets.h"
#include "shop/InGameProductElement.h"
#include "shop/WatchAdInGameProductElement.h"

UI_TEMPLATE(ShopSection, bannerText, itemElementParent, lastItemElementParent, productTemplate, videoTemplate, columns)

void ShopSection::SetTitleText(const std::string& title) {
    if (bannerText) bannerText.get()->SetText(title);
}
InGameProductElement& ShopSection::AddProduct() const {
    return *productTemplate.Instantiate(itemElementParent.get());
}
WatchAdInGameProductElement& ShopSection::AddVideo() const {
    return *videoTemplate.Instantiate(itemElementParent.get());
}
void ShopSection::Clear() {
    itemElementParent->DestroyChildren();
    lastItemElementParent->DestroyChildren();
    lastItemElementParent->SetActive(false);
}

void ShopSection::ArrangeIfNeeded() {
    for (const auto& single : lastItemElementParent->Children()) single->SetParent(*itemElementParent);
    int shown = 0;
    Ref<Object> last;
    const auto all = itemElementParent->Children();
    for (const auto& element : all) {
        if (!element->IsActive()) continue;
        ++shown;
        last = element;
    }
    const bool isAlone = shown > 1 && shown % columns == 1;
    lastItemElementParent->SetActive(isAlone);
    if (isAlone) last->SetParent(*lastItemElementParent);
}
