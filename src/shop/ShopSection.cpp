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
    std::vector<Ref<Object>> shown;
    for (const auto& element : itemElementParent->Children()) {
        if (element->IsActive()) shown.push_back(element);
    }
    const int count = static_cast<int>(shown.size());
    const bool isAlone = count > 1 && count % columns == 1;
    lastItemElementParent->SetActive(isAlone);
    if (isAlone) shown.back()->SetParent(*lastItemElementParent);
}
