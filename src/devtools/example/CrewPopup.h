// The example of a screen that asks the server for a list: it waits, shows rows, tells that there are none, or that
// they did not come and offers to ask again:
//
//     globalContext->rootUI->Open<CrewPopup>();
//
// What belongs to it: content/ui/Samples/Crew.ui, the command in the .cpp, its answer offline in
// src/offline/SuggestionAnswers.cpp, and the play tests/plays/devtools/crew.txt.
#pragma once

#include "schema/profiles.h"
#include "ui/UIPopup.h"

class ListStates;

class CrewRow final : public Component {
    UI_COMPONENT(CrewRow, Component)
public:
    void Init(const GlobalContext& context, const PlayerInfoTO& player);

private:
    Ref<Image> portrait;
    Ref<Text> nameText, starsText;
    Ref<CustomButton> inviteButton;

    void Invite();
};

class CrewPopup final : public UIPopup {
    UI_COMPONENT(CrewPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "Samples/Crew";

    void InitDependencies(GlobalContext& context) override;

private:
    Ref<ListStates> states;
    std::vector<Ref<CrewRow>> crewRows;

    void Load();
    Routine LoadCrew();
};
