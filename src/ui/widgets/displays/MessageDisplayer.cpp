#include "ui/widgets/displays/MessageDisplayer.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(MessageDisplayer, messageText, animator, refusedAudio, doneAudio)

float SecondsToRead(std::string_view text) {
    return 0.5f + 0.07f * static_cast<float>(text.size());
}

void PlayToBeRead(SimpleAnimation& notice, std::string_view text) {
    SimpleAnimationState* shown = notice.GetDefaultClip();
    shown->speed = std::min(1.f, shown->clip->length / SecondsToRead(text));
    notice.Play();
}

void MessageDisplayer::OnCreated() {
    animator->onAnimationEnd.Add<&MessageDisplayer::Hide>(this);
    Hide();
}

void MessageDisplayer::SetTextMaterial(const StyleRef& material) {
    messageText->SetMaterial(material);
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
