#include "engine/template/MistakeBoard.h"

#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/ui/Widgets.h"

namespace {

constexpr size_t kMostShown = 8;
constexpr float kHeight = 90;  // of one mistake

class MistakeBoard : public Component {
    UI_COMPONENT(MistakeBoard, Component)
    void OnFrame(float) override {
        const std::vector<std::string>& all = Templates::Mistakes();  // some come with the translations
        if (all.size() == shown) return;
        shown = all.size();
        std::string list;
        for (size_t i = 0; i < std::min(shown, kMostShown); ++i) list += all[i] + "\n";
        if (shown > kMostShown) list += "and " + std::to_string(shown - kMostShown) + " more";
        object->DestroyChildren();

        Object* board = object->AddChild("mistakes");
        board->SetPlacement({.anchorMin = {0, 0}, .anchorMax = {1, 0}, .pivot = {0.5f, 0}});
        board->SetSize(Length::Fill, kHeight * static_cast<float>(std::min(shown, kMostShown + 1)));
        auto* text = board->Add<Text>();
        text->SetStyle(
            {std::make_shared<TextStyle>(TextStyle{.size = 30, .outlineColor = {0.7f, 0, 0, 1}, .outline = 0.2f})});
        text->SetTags(false);
        text->SetWrap(true);
        text->SetAlign(TextAlign::Left);
        text->SetText(std::move(list));
    }
    size_t shown = 0;
};
UI_TEMPLATE(MistakeBoard)

}  // namespace

void ShowTemplateMistakes(Object& root) {
    Object* top = root.AddChild("templateMistakes");
    top->Add<SubCanvas>()->overrideSorting = true;
    top->Get<SubCanvas>()->sortingOrder = 1000;
    top->Add<MistakeBoard>();
}
