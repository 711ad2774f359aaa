// The tables that nobody types out: prices that grow with the lands, chains of items, rewards by land. content/economy
// has what people decide, a file a subject; the function of that subject makes its tables of it, added to what
// content/config says outright.
#pragma once

#include "../Places.h"
#include "../Source.h"
#include "schema/config.h"
#include "schema/config_types.h"

class Economy {
public:
    Economy(GameConfig& config, const fs::path& content) : config(config), content(content) {}

    // What so much energy earns on a land, in coins of two digits.
    int64_t Coins(double energy, int land) const;
    int64_t LandPrice(int land) const;

    int Land(const Json& number) const;  // throws if there is none of that number

    // {"worth": 3} pays 3 energy's worth of coins, {"Spins": 10} the same everywhere.
    void AddReward(const std::string& key, const Json& reward);

    GameConfig& config;
    const fs::path& content;  // the folder with all sources
    Json curves;              // what is worth and costs how much, by land
    int lands = 0;
    std::map<std::string, int> askedFrom;  // chains of items, and the land from which quests ask for them
    std::map<std::string, std::vector<std::string>> askedBy;  // and the people who do, in turn
    std::vector<std::vector<std::string>> generated;          // those chains by the generator that brings them
};

void AddLands(Economy& economy, const Json& lands);
void AddCurves(Economy& economy, const Json& curves);
void AddLandRewards(Economy& economy, const Json& form);
void AddSpecialLands(Economy& economy, const Json& lands);
void AddRewards(Economy& economy, const Json& rewards);
void AddItems(Economy& economy, const Json& items);
void AddGenerators(Economy& economy, const Json& generators);
void AddQuests(Economy& economy, const Json& plan);
void AddBoard(Economy& economy, const Json& board);
void AddCards(Economy& economy, const Json& cards);
void AddPets(Economy& economy, const Json& pets);
void AddShop(Economy& economy, const Json& shop);
void AddBundles(Economy& economy, const Json& bundles);
void AddAdverts(Economy& economy, const Json& adverts);
void AddEvents(Economy& economy, const Json& form);
void AddAwards(Economy& economy, const Json& form);
void AddSlotResults(Economy& economy, const Json& results);

std::string StoreId(const Economy& economy, const std::string& id);  // by which a store knows what costs money

void ComputeTables(GameConfig& config, const fs::path& content, Places& places);

// A new row of a table.
template <class Key, class Row, class Field, class Value>
Row& AddRow(protobuf::Table<Key, Row>& table, Field Row::*key, const Value& value) {
    if (table.Contains(value)) throw std::runtime_error("the table has a row of that key already");
    Shared<Row> row = protobuf::Make<Row>();
    (*row).*key = value;
    table.Put(value, row);
    return *row;
}
