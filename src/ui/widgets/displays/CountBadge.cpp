#include "ui/widgets/displays/CountBadge.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(CountBadge, label)

void CountBadge::SetCount(int newCount) {
    const bool grows = newCount > count && object->IsActive();
    count = std::max(0, newCount);
    if (Text* number = label.get()) number->SetText(count > 99 ? "99+" : std::to_string(count));
    object->SetActive(count > 0);
    SimpleAnimation* moves = object->Get<SimpleAnimation>();
    if (grows && moves) moves->Play("Pop");
}
