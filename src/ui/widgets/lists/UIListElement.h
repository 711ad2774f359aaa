// Base of list rows that show one data item with a button and a label, and tell who was clicked:
//
//     class IconRow final : public UIListElement<IconTemplate> {
//         UI_COMPONENT(IconRow, UIListElement<IconTemplate>)
//         std::string id() const override { return item()->iconId; }
//         void OnInit() override;
//     };
//     row->Init(icon, Callback<const std::string&>::To<&IconPopup::OnIconClicked>(this));
#pragma once

#include <optional>

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"

class CustomButton;
class Text;

// All of it that does not depend on the data.
class UIListElementBase : public Component {
    UI_COMPONENT(UIListElementBase, Component)
public:
    virtual void InitDependencies(GlobalContext& context) { globalContext = &context; }
    virtual std::string id() const { return {}; }  // of the data item
    void InitEmpty();                              // a place without an item; the last one stays bound

    bool IsInteractable() const;  // never without a button
    void SetInteractable(bool on);

protected:
    virtual void OnInit() {}
    virtual void OnInitEmpty() {}
    virtual void OnInteractableChanged(bool /*interactable*/) {}
    virtual void OnButtonClicked() {}
    virtual std::string GetLabelText() const { return {}; }
    virtual std::string GetEmptyLabelText() const { return {}; }

    void ItemChanged();  // there is one now
    virtual void TellClicked() = 0;
    virtual void ClearCallbacks() = 0;

    Ref<GlobalContext> globalContext;
    Optional<CustomButton> button;
    Optional<Text> labelText;

private:
    void OnClicked();
    void ShowLabel(const std::string& text);
};

template <class T>
class UIListElement : public UIListElementBase {
public:
    using OnClick = Callback<const std::string&>;
    using OnClickWithElement = Callback<const std::string&, UIListElement&>;

    std::string id() const override = 0;
    const std::optional<T>& item() const { return boundItem; }  // empty until the first Init

    void Init(T newItem) {
        boundItem = std::move(newItem);
        ItemChanged();
    }
    void Init(T newItem, OnClick onClicked) {
        onClickedCallback = std::move(onClicked);
        Init(std::move(newItem));
    }
    void Init(T newItem, OnClickWithElement onClicked) {
        onClickedCallback2Param = std::move(onClicked);
        Init(std::move(newItem));
    }

protected:
    void TellClicked() override {
        if (onClickedCallback) return onClickedCallback(id());
        onClickedCallback2Param(id(), *this);
    }
    void ClearCallbacks() override {
        onClickedCallback = nullptr;
        onClickedCallback2Param = nullptr;
    }

private:
    std::optional<T> boundItem;
    OnClick onClickedCallback;
    OnClickWithElement onClickedCallback2Param;
};
