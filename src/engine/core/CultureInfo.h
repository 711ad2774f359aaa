// How a language writes numbers: 1,234.5 in English, 1.234,5 in German.
//
//     CultureInfo::Current().Format(coins, "N0")
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

struct NumberFormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct CultureInfo {
    CultureInfo() = default;                              // that of no language in particular: 1,234.5
    explicit CultureInfo(std::string_view languageCode);  // "de" or "de-DE"

    static const CultureInfo& Current();  // of the language that the game is shown in
    static void SetCurrent(CultureInfo culture);

    // "": the number alone; "N2" in groups, "F2" without, "P2" in percent, always with so many decimals; "D3" with at
    // least so many digits; or a pattern as "#,##0.0#", with a comma for groups and "#" for decimals that are shown
    // when they are not 0. Throws NumberFormatError when it is none of these.
    std::string Format(int64_t number, std::string_view format = {}) const;
    std::string Format(double number, std::string_view format = {}) const;

    std::string decimalSeparator = ".", groupSeparator = ",", percentSign = "%";
};
