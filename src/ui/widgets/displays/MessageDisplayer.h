// A short notice that comes and goes by itself; the theme has it as `notice`:
//
//     messageDisplayer: notice
//
//     messageDisplayer->ShowMessage(Translate("MergeGrid_GridFull"));
#pragma once

#include "engine/template/Fields.h"

class MessageDisplayer : public Component {
    UI_COMPONENT(MessageDisplayer, Component)
public:
    void ShowMessage(const std::string& message);

protected:
    void OnCreated() override;

private:
    void Hide();

    Ref<Text> messageText;
    Ref<SimpleAnimation> animator;  // its element is seen while a clip plays
};
