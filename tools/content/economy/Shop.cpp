#include "schema/shop.h"
#include "Economy.h"
#include "codec/Codec.h"

void AddShop(Economy& economy, const Json& products) {
    auto& amounts = economy.config.productRewardMatrix;
    ForEach(products, [&](const std::string& id, Json row) {
        InGameProduct& product = AddRow(economy.config.inGameProducts, &InGameProduct::id, id);
        product.sortOrder = static_cast<int>(economy.config.inGameProducts.size());
        Fill(product, {{"cost", {{"Premium", row.at("cost")}}}});
        row.erase("cost");
        if (row.contains("worth")) {
            product.name = protobuf::NameOf(product.currencyType);
            product.rewardDynamicByLandOrder = true;
            for (int land = 1; land <= economy.lands; ++land) {
                AddRow(amounts, &ProductRewardAmount::id, std::to_string(land) + "-" + id).amount =
                    economy.Coins(row["worth"].get<double>(), land);
            }
            row.erase("worth");
        } else {
            const auto sold = std::ranges::find_if(
                row.items(), [&](const auto& entry) { return economy.config.currencies.Contains(entry.key()); });
            if (sold == row.items().end()) throw std::runtime_error("sells no currency that there is");
            const std::string currency = sold.key();
            product.name = currency;
            product.currencyType = protobuf::Parse<CurrencyType>(currency).value();
            AddRow(amounts, &ProductRewardAmount::id, id).amount = row[currency];
            row.erase(currency);
        }
        Fill(product, row);
    });
}
