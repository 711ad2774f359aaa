// A shelf of goods, with its title: rows of as many as fit side by side. One that would stand alone in the last row
// stands in its middle.
#pragma once

#include "engine/template/Fields.h"

class InGameProductElement;
class WatchAdInGameProductElement;

class ShopSection final : public Component {
    UI_COMPONENT(ShopSection, Component)
public:
    void SetTitleText(const std::string& title);
    InGameProductElement& AddProduct() const;  // to be initialised
    WatchAdInGameProductElement& AddVideo() const;
    Object& Goods() const { return *itemElementParent; }  // for tiles of other kinds
    void Clear();
    void ArrangeIfNeeded();  // after something was added, shown or hidden

private:
    Optional<Text> bannerText;
    Ref<Object> itemElementParent, lastItemElementParent;
    Template<InGameProductElement> productTemplate;
    Template<WatchAdInGameProductElement> videoTemplate;
    int columns = 3;
};
