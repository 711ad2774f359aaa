// The pets side by side, each in its movements, to see whether they live: content/ui/Samples/Sheets/Pets.
// `./dev collection` writes it into the docs.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/pets.h"

class GlobalContext;

// One moment of a movement.
class PetSheetMoment final : public Component {
    UI_COMPONENT(PetSheetMoment, Component)
public:
    void Show(const Object& figure, const std::string& movement, float part, const std::string& title);

private:
    Ref<Object> figureParent;
    Ref<Text> movementText;
};

class PetSheet final : public Component {
    UI_COMPONENT(PetSheet, Component)
protected:
    void OnCreated() override;

private:
    void ShowPet(GlobalContext& context, const PetTemplate& pet);

    Ref<Object> cells;
    Template<PetSheetMoment> momentTemplate;
};
