// A shelf of goods, with its title: rows of as many as fit side by side. One that would stand alone in the last row
// stands in its middle.
#pragma once

#include "engine/template/Fields.h"

class LayoutGroup;
class Text;

class ShopSection final : public Component {
    UI_COMPONENT(ShopSection, Component)
public:
    void SetTitleText(const std::string& title);
    Object& Goods() const { return *itemElementParent; }
    void Clear();
    void ArrangeIfNeeded();  // after something was added, shown or hidden

private:
    Optional<Text> bannerText;
    Ref<Object> itemElementParent, lastItemElementParent;
    int columns = 3;
};
