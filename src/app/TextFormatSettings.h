// How amounts of each currency look. The template TextFormatSettings says it, and shows it.
//
//     text = Markup{TextFormatSettings::ApplyMaterialToTextForCurrency(amount, CurrencyType::Energy)};
//
// A currency that has no look leaves a text as it is.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/Font.h"
#include "engine/scene/Component.h"
#include "schema/forward/currency_types.h"

class Text;

class CurrencyMaterial : public Component {
    UI_COMPONENT(CurrencyMaterial, Component)
public:
    std::string currencyType;  // a member name of CurrencyType
    Color color;
    StyleRef material;
};

class TextFormatSettings : public Component {
    UI_COMPONENT(TextFormatSettings, Component)
public:
    static StyleRef GetMaterialForCurrency(CurrencyType type);
    static Color GetColorForCurrency(CurrencyType type);  // white for those without an entry

    static std::string ApplyMaterialToTextForCurrency(const std::string& textString, CurrencyType type);
    static void ApplyMaterialToTextForCurrency(Text& text, CurrencyType type);
    static std::string ApplyMaterialToText(const std::string& textString, const StyleRef& material);
    static std::string ApplyColorToText(const std::string& textString, const std::string& colorHex);  // "FFD95E"
    static std::string ApplyColorToTextForCurrency(const std::string& textString, CurrencyType type);

private:
    static const CurrencyMaterial* Find(CurrencyType type);
    std::vector<Ref<CurrencyMaterial>> currencyMaterialList;  // the last entry of a currency counts
};
