// What screens and their parts have of the game: its services, and the texts of the player's language.
//
//     class TribeInfoDisplay : public Component, public ContextUser {
//     label->SetText(Translate("News_Attacked", player.name));  // see app/TextArgument.h
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/TextArgument.h"
#include "engine/core/Ref.h"

class GlobalContext;

class ContextUser {
public:
    virtual void InitDependencies(GlobalContext& context);

protected:
    ~ContextUser() = default;

    std::string Translate(std::string_view key) const;
    std::string Translate(std::string_view key, const std::vector<TextArgument>& args) const;
    template <std::convertible_to<TextArgument>... Args>
    std::string Translate(std::string_view key, const Args&... args) const {
        return Translate(key, std::vector<TextArgument>{args...});
    }

    Ref<GlobalContext> globalContext;
};
