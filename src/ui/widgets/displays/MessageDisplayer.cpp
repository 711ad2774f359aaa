#include "ui/widgets/displays/MessageDisplayer.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(MessageDisplayer, messageText, animator, refusedAudio, doneAudio)

void PlayToBeRead(SimpleAnimation& notice, std::string_view text) {
    const float seconds = 0.5f + 0.07f * static_cast<float>(text.size());
    SimpleAnimationState* shown = notice.GetDefaultClip();
    shown->speed = std::min(1.f, shown->clip->length / seconds);
    notice.Play();
}

void MessageDisplayer::OnCreated() {
    animator->onAnimationEnd.Add<&MessageDisplayer::Hide>(this);
    Hide();
}

void MessageDisplayer::Show(const std::string& message, const Sound& audio) {
    Sounds::Play(audio);
    messageText->SetText(message);
    PlayToBeRead(*animator, message);  // ends the last message, which hides it
    animator->object->SetActive(true);
}

void MessageDisplayer::Hide() {
    if (!animator->IsPlaying()) animator->object->SetActive(false);
}
