#include "ui/widgets/displays/MessageDisplayer.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(MessageDisplayer, messageText, animator)

void MessageDisplayer::OnCreated() {
    animator->onAnimationEnd.Add<&MessageDisplayer::Hide>(this);
    Hide();
}

void MessageDisplayer::ShowMessage(const std::string& message) {
    messageText->SetText(message);
    animator->Play();  // ends the last message, which hides it
    animator->object->SetActive(true);
}

void MessageDisplayer::Hide() {
    if (!animator->IsPlaying()) animator->object->SetActive(false);
}
