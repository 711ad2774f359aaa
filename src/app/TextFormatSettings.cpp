#include "app/TextFormatSettings.h"

#include "codec/Codec.h"
#include "engine/core/ColorX.h"
#include "engine/template/Templates.h"
#include "engine/template/Values.h"
#include "schema/currency.h"

UI_TEMPLATE(CurrencyMaterial, currencyType, color, material)
UI_TEMPLATE(TextFormatSettings, currencyMaterialList)

const CurrencyMaterial* TextFormatSettings::Find(CurrencyType type) {
    const Object* asset = Templates::Find("TextFormatSettings");
    const TextFormatSettings* settings = asset ? asset->Get<TextFormatSettings>() : nullptr;
    if (!settings) return nullptr;
    const auto& list = settings->currencyMaterialList;
    const std::string name = protobuf::NameOf(type);
    const auto found = std::find_if(list.rbegin(), list.rend(),
                                    [&](const auto& entry) { return entry && entry->currencyType == name; });
    return found == list.rend() ? nullptr : found->get();
}

StyleRef TextFormatSettings::GetMaterialForCurrency(CurrencyType type) {
    const CurrencyMaterial* entry = Find(type);
    return entry ? entry->material : StyleRef();
}
Color TextFormatSettings::GetColorForCurrency(CurrencyType type) {
    const CurrencyMaterial* entry = Find(type);
    return entry ? entry->color : Color();
}

std::string TextFormatSettings::ApplyMaterialToTextForCurrency(const std::string& textString, CurrencyType type) {
    const StyleRef material = GetMaterialForCurrency(type);
    return material ? ApplyMaterialToText("<color=white>" + textString + "</color>", material) : textString;
}
void TextFormatSettings::ApplyMaterialToTextForCurrency(Text& text, CurrencyType type) {
    const StyleRef material = GetMaterialForCurrency(type);
    if (material) text.SetMaterial(material);
}
std::string TextFormatSettings::ApplyMaterialToText(const std::string& textString, const StyleRef& material) {
    return material ? "<material=" + material->name + ">" + textString + "</material>" : textString;
}
std::string TextFormatSettings::ApplyColorToText(const std::string& textString, const std::string& colorHex) {
    return "<color=#" + colorHex + ">" + textString + "</color>";
}
std::string TextFormatSettings::ApplyColorToTextForCurrency(const std::string& textString, CurrencyType type) {
    return ApplyColorToText(textString, ColorX::ToHex(GetColorForCurrency(type)));
}
