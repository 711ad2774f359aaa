// How a component tells the template loader, in one line, about its fields:
//
//     class WarrantPopup final : public UIPopup {
//         UI_COMPONENT(WarrantPopup, UIPopup)
//         Ref<CustomButton> useButton;          // must be in the template
//         Optional<Text> ownText;               // may be missing
//         std::vector<Ref<Text>> text;          // all elements of that name, in order; of Optional: also none
//         Template<NewsRow> rowTemplate;        // an element that is not shown but can be instantiated
//         float delaySeconds = 1;               // the template may set another value
//     };
//     UI_TEMPLATE(WarrantPopup, useButton, ownText, text, rowTemplate, delaySeconds)   // in the .cpp
//     UI_CALLS(WarrantPopup, Use, OnUsed)                                // what buttons (click=Use) and clips may call
//     UI_TRIGGERS(WarrantPopup, animator, {"Use", {"OnUsed"}})           // triggers, each with the calls its clip owes
//
// UI_TEMPLATE also writes what UI_COMPONENT declares and makes the class known by its name, so every component class
// has one, if only UI_TEMPLATE(Name).
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/scene/Object.h"

// The classes that fields refer to most: headers of components need not declare them.
class Animator;
class CustomButton;
class Group;
class Image;
class Particles;
class SimpleAnimation;
class Text;

// ---- Kinds of fields ------------------------------------------------------------------------------------------------

struct FieldType {
    enum Kind { Reference, List, SubTemplate, Value } kind;
    const char* wants;  // "CustomButton", "a number": for messages
    bool required;
    bool (*set)(void* field, Object& object);  // Reference, List: false when it lacks the component
    bool (*isSet)(const void* field);
    void (*remap)(void* field, const void* original);          // after copying: point into the copy
    bool (*parse)(void* field, std::string_view text);         // Value
    void (*adopt)(void* field, std::shared_ptr<Object> tree);  // SubTemplate
};

template <class T>
struct FieldTypeOf;  // one specialisation per kind of field

class TemplateFields {  // a visitor of a component's fields: binding, setting values, remapping, listing names
public:
    template <class T>
    void Add(const char* name, T& field) {
        Visit(name, FieldTypeOf<T>::type, &field);
    }

protected:
    ~TemplateFields() = default;
    virtual void Visit(const char* name, const FieldType& type, void* field) = 0;
};

// The counterpart in the copy that is being made, or the same when it lies outside of what is copied.
Tracked* CopyOf(Tracked* original);
template <class T, class Field>
T* CopyOfTarget(const Field& reference) {
    return reference ? static_cast<T*>(CopyOf(reference.get())) : nullptr;
}

template <class T>
T* PartOf(Object& object) {
    if constexpr (std::is_same_v<T, Object>) {
        return &object;
    } else {
        return object.Get<T>();
    }
}
template <class T>
constexpr const char* PartName() {
    if constexpr (std::is_same_v<T, Object>) {
        return "element";
    } else {
        return T::kTypeName;
    }
}

template <class Field, class T, bool Required>
struct ReferenceField {
    static bool Set(void* field, Object& object) {
        T* part = PartOf<T>(object);
        *static_cast<Field*>(field) = Field(part);
        return part != nullptr;
    }
    static bool IsSet(const void* field) { return bool(*static_cast<const Field*>(field)); }
    static void Remap(void* field, const void* original) {
        *static_cast<Field*>(field) = CopyOfTarget<T>(*static_cast<const Field*>(original));
    }
    static constexpr FieldType type{FieldType::Reference, PartName<T>(), Required, Set, IsSet, Remap, nullptr, nullptr};
};
template <class T>
struct FieldTypeOf<Ref<T>> : ReferenceField<Ref<T>, T, true> {};
template <class T>
struct FieldTypeOf<Optional<T>> : ReferenceField<Optional<T>, T, false> {};

template <class Item, class T, bool Required>
struct ListField {
    using Field = std::vector<Item>;
    static bool Set(void* field, Object& object) {
        T* part = PartOf<T>(object);
        if (part) static_cast<Field*>(field)->push_back(part);
        return part != nullptr;
    }
    static bool IsSet(const void* field) { return !static_cast<const Field*>(field)->empty(); }
    static void Remap(void* field, const void* original) {
        Field& copy = *static_cast<Field*>(field);
        copy.clear();
        for (const Item& part : *static_cast<const Field*>(original)) copy.push_back(CopyOfTarget<T>(part));
    }
    static constexpr FieldType type{FieldType::List, PartName<T>(), Required, Set, IsSet, Remap, nullptr, nullptr};
};
template <class T>
struct FieldTypeOf<std::vector<Ref<T>>> : ListField<Ref<T>, T, true> {};
template <class T>
struct FieldTypeOf<std::vector<Optional<T>>> : ListField<Optional<T>, T, false> {};

template <class T>
class Template {
public:
    T* Instantiate(Object* parent) const { return PartOf<T>(*::Instantiate(*prototype, parent)); }
    const Object* Prototype() const { return prototype.get(); }
    explicit operator bool() const { return bool(prototype); }

private:
    friend struct FieldTypeOf<Template<T>>;
    std::shared_ptr<Object> prototype;
};
template <class T>
struct FieldTypeOf<Template<T>> {
    static bool Fits(void*, Object& object) { return PartOf<T>(object) != nullptr; }
    static bool IsSet(const void* field) { return bool(*static_cast<const Template<T>*>(field)); }
    static void Remap(void*, const void*) {}
    static void Adopt(void* field, std::shared_ptr<Object> tree) {
        static_cast<Template<T>*>(field)->prototype = std::move(tree);
    }
    static constexpr FieldType type{FieldType::SubTemplate, PartName<T>(), true, Fits, IsSet, Remap, nullptr, Adopt};
};

// Values. A type of your own needs a ParseValue beside it, and a kWants for messages.
bool ParseValue(float& value, std::string_view text);
bool ParseValue(int& value, std::string_view text);
bool ParseValue(bool& value, std::string_view text);
bool ParseValue(std::string& value, std::string_view text);
bool ParseValue(Color& value, std::string_view text);
bool ParseValue(Insets& value, std::string_view text);
bool ParseValue(Vec2& value, std::string_view text);

// Enumerations cannot hold a kWants: specialise this one.
template <class T>
inline constexpr const char* kWantsOf = nullptr;

template <class T>
struct FieldTypeOf {
    static constexpr const char* Wants() {
        if constexpr (std::is_same_v<T, float> || std::is_same_v<T, int>) {
            return "a number";
        } else if constexpr (std::is_same_v<T, bool>) {
            return "yes or no";
        } else if constexpr (std::is_same_v<T, Color>) {
            return "a colour (#rrggbb, #rrggbbaa or one of the theme)";
        } else if constexpr (std::is_same_v<T, Insets>) {
            return "1, 2 or 4 numbers (all | sides,top+bottom | left,top,right,bottom)";
        } else if constexpr (std::is_same_v<T, Vec2>) {
            return "x,y";
        } else if constexpr (requires { T::kWants; }) {
            return T::kWants;
        } else if constexpr (std::is_enum_v<T>) {
            return kWantsOf<T>;
        } else {
            return "a text";
        }
    }
    static void Remap(void*, const void*) {}
    static bool Parse(void* field, std::string_view text) { return ParseValue(*static_cast<T*>(field), text); }
    static constexpr FieldType type{FieldType::Value, Wants(), false, nullptr, nullptr, Remap, Parse, nullptr};
};

// ---- Registered classes, operations and triggers --------------------------------------------------------------------

struct ComponentClass {
    const char* name;
    std::unique_ptr<Component> (*create)();  // null for an abstract class

    static void Register(const ComponentClass& type);
    static const ComponentClass* Find(std::string_view name);
    static std::vector<std::string> Names();
};
template <class C>
std::unique_ptr<Component> CloneComponent(const C& original) {
    if constexpr (std::is_abstract_v<C>) {
        return nullptr;
    } else {
        return std::make_unique<C>(original);
    }
}
template <class C>
constexpr ComponentClass ClassOf() {
    if constexpr (std::is_abstract_v<C>) {
        return {C::kTypeName, nullptr};
    } else {
        return {C::kTypeName, []() -> std::unique_ptr<Component> { return std::make_unique<C>(); }};
    }
}

// What clips and buttons may call, with an argument when it takes one: call Glow(.5)
struct Operation {
    void (*run)(Component&, std::string_view argument) = nullptr;
    bool (*accepts)(std::string_view argument) = nullptr;

    void operator()(Component& component, std::string_view argument = {}) const { run(component, argument); }
    explicit operator bool() const { return run != nullptr; }
    friend bool operator==(const Operation&, const Operation&) = default;
};
struct Operations {  // by class, inherited
    struct Entry {
        const char* name;
        Operation operation;
    };
    static void Register(const char* typeName, std::initializer_list<Entry> entries);
    static Operation Find(const Component& component, std::string_view name);
    static std::vector<std::string> Names(const Component& component);
};
template <auto Method>
struct OperationOf;
template <class C, void (C::*Method)()>
struct OperationOf<Method> {
    static void Run(Component& component, std::string_view) { (static_cast<C&>(component).*Method)(); }
    static bool Accepts(std::string_view argument) { return argument.empty(); }
};
template <class C, class A, void (C::*Method)(A)>
struct OperationOf<Method> {
    static void Run(Component& component, std::string_view argument) {
        std::remove_cvref_t<A> value{};
        if (ParseValue(value, argument)) (static_cast<C&>(component).*Method)(std::move(value));
    }
    static bool Accepts(std::string_view argument) {
        std::remove_cvref_t<A> value{};
        return ParseValue(value, argument);
    }
};

struct TriggerContract {  // by class, inherited; a class may say something else of a trigger than its base
    const char* trigger;
    std::vector<const char*> owedCalls;

    static void Register(const char* typeName, int depth, const char* field,
                         std::initializer_list<TriggerContract> triggers);
    static const std::vector<TriggerContract>* Find(const Component& component, std::string_view field);
};

template <class C>
constexpr int DepthOf() {  // below Component
    if constexpr (std::is_same_v<C, Component>) {
        return 0;
    } else {
        return 1 + DepthOf<typename C::Super>();
    }
}

#define UI_PARENS ()
#define UI_EXPAND(...) UI_EXPAND3(UI_EXPAND3(UI_EXPAND3(UI_EXPAND3(__VA_ARGS__))))
#define UI_EXPAND3(...) UI_EXPAND2(UI_EXPAND2(UI_EXPAND2(UI_EXPAND2(__VA_ARGS__))))
#define UI_EXPAND2(...) UI_EXPAND1(UI_EXPAND1(UI_EXPAND1(UI_EXPAND1(__VA_ARGS__))))
#define UI_EXPAND1(...) __VA_ARGS__
#define UI_FOR_EACH(macro, ...) __VA_OPT__(UI_EXPAND(UI_FOR_EACH_STEP(macro, __VA_ARGS__)))
#define UI_FOR_EACH_STEP(macro, first, ...) macro(first) __VA_OPT__(UI_FOR_EACH_AGAIN UI_PARENS(macro, __VA_ARGS__))
#define UI_FOR_EACH_AGAIN() UI_FOR_EACH_STEP
#define UI_ADD_FIELD(field) fields.Add(#field, field);
#define UI_ADD_CALL(operation) {#operation, {&OperationOf<&C::operation>::Run, &OperationOf<&C::operation>::Accepts}},

#define UI_TEMPLATE(Class, ...)                                         \
    unsigned Class::WantedHooks() const {                               \
        return HookProbe::Wanted<Class>();                              \
    }                                                                   \
    std::unique_ptr<Component> Class::Clone() const {                   \
        return CloneComponent(*this);                                   \
    }                                                                   \
    void Class::BindTemplate([[maybe_unused]] TemplateFields& fields) { \
        Super::BindTemplate(fields);                                    \
        UI_FOR_EACH(UI_ADD_FIELD, __VA_ARGS__)                          \
    }                                                                   \
    [[maybe_unused]] static const bool uiClass##Class = (ComponentClass::Register(ClassOf<Class>()), true);

#define UI_CALLS(Class, ...)                                                               \
    struct Class::TemplateCalls {                                                          \
        using C = Class;                                                                   \
        static inline const bool known =                                                   \
            (Operations::Register(#Class, {UI_FOR_EACH(UI_ADD_CALL, __VA_ARGS__)}), true); \
    };

#define UI_TRIGGERS(Class, field, ...)                            \
    [[maybe_unused]] static const bool uiTriggers##Class##field = \
        (TriggerContract::Register(#Class, DepthOf<Class>(), #field, {__VA_ARGS__}), true);
