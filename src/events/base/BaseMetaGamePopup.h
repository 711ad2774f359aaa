// An event explains itself: what it is for, how long it goes on, how its currency is collected, and what that brings.
// Most events need only a template:
//
//     BaseMetaGamePopup+eventPopup             # content/ui/UI/MetaGame/CandyMetaGamePopup.ui
//
//     void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
//         ShowEventPopup(context, event, opening);           // the one that the event's `dialogPrefabName` names
//     }
//
// One with more to say derives, adds its fields and overrides OnInit:
//
//     void HugsMetaGamePopup::OnInit() { hugsText->SetText(...); }
#pragma once

#include "engine/core/Assured.h"
#include "events/base/MetaGameUI.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class MetaGameItemCurrencyListCreator;
class MetaGameMergeItemInfoUI;
class MetaGamePopupUI;

class BaseMetaGamePopup : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(BaseMetaGamePopup, UIPopup)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init(const MetaGameTemplate& event);

    PopupSize Size() const override { return kOfEvents; }
    std::string popupDialogPrefabPath() const override { return "PopUpDialog_WithBannerTitle"; }
    void OnBackgroundClicked() override { Close(); }
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    virtual void OnInit() {}                    // the last step of Init
    virtual std::string WhatToCollect() const;  // its instruction names this; by default the currency's picture
    virtual void Go() {}                        // to where the event is played, by its button; then the popup closes

    const MetaGameTemplate& Event() const { return *metaGameTemplate; }
    template <class T>
    const T* EventAs() const {  // null: the configuration has given this popup to an event of another kind
        return dynamic_cast<const T*>(metaGameTemplate.get());
    }
    MetaGamePopupUI& Body() const { return *metaGamePopupUI; }

private:
    void ShowWhetherAllIsWon();

    Ref<MetaGamePopupUI> metaGamePopupUI;
    Optional<Image> eventImage;  // the event's icon, in large
    Optional<Text> optionalDescription, generateAndMergeText;
    std::string collectInstruction = "_CollectInstruction";  // the text of generateAndMergeText, after the event's name
    std::vector<Optional<Text>> tips;                        // ID_Tip_1, ID_Tip_2 ...
    Optional<MetaGameItemCurrencyListCreator> itemCurrencyListCreator;
    Optional<MetaGameMergeItemInfoUI> mergeItemInfo;
    Optional<Image> mergeItemImage;  // the best of its merge items
    Optional<CustomButton> goButton;
    Optional<Object> howToObject, allWonObject;

    Shared<MetaGameTemplate> metaGameTemplate;  // a copy: logins replace the configuration
};

// Null when there is no such popup; `opening.onClosed` runs in any case.
template <class Popup = BaseMetaGamePopup>
Popup* ShowEventPopup(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening) {
    const Action closed = Assured(opening.onClosed);
    Popup* popup = context.rootUI->OpenFrom<Popup>("UI/MetaGame/" + event.dialogPrefabName, event);
    if (popup) popup->AddCloseAction(closed);
    return popup;
}
