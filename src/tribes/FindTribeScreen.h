// Tribes to choose from, for players without one: the server's suggestions, or those whose name the player looks for.
#pragma once

#include "schema/tribe.h"
#include "schema/tribe_requests.h"
#include "ui/UIPopup.h"

class ListStates;
class LongList;
class RichTextInputFieldController;
class TribeInfoDisplay;

class TribeListElement final : public Component {
    UI_COMPONENT(TribeListElement, Component)
public:
    void Init(GlobalContext& context, const Shared<TribeTO>& tribe, Action whenMembershipChanged);

private:
    void RefreshButtons();
    void OnJoinTribeClicked();
    void ShowInfo();

    Ref<TribeInfoDisplay> tribeInfoDisplay;
    Ref<CustomButton> joinButton;
    Ref<Text> appliedText, starRequirementText;

    Ref<GlobalContext> globalContext;
    Shared<TribeTO> tribeTO;
    Action onTribeMembershipChanged;
};

class FindTribeScreen final : public Component {
    UI_COMPONENT(FindTribeScreen, Component)
public:
    void Init(GlobalContext& context, Action whenMembershipChanged);
    void ShowTribes();           // those that are known; without any it asks for some
    void RefreshCachedTribes();  // asks for others

private:
    Routine Ask(std::string name);
    void AskAgain(std::string name);
    void SearchTribes();
    void OnSearchTextChanged(const std::string& text);
    void OpenCreateTribePopup();
    void Show(std::vector<Shared<TribeTO>> tribes);
    void FillRow(Object& row, int index);

    Ref<RichTextInputFieldController> searchInput;
    Ref<ListStates> states;
    Ref<LongList> tribeElements;

    Ref<GlobalContext> globalContext;
    std::vector<Shared<TribeTO>> tribeCache;
    std::string lastSearch;  // empty: they are suggestions
    RoutineHandle asking;
    Action onTribeMembershipModified;
};
