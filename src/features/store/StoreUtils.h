// Prices in real money, as texts.
#pragma once
#include "data/Value.h"

namespace game::StoreUtils {

std::string GetStoreValue(std::string_view sku, double price);  // the platform's own text if it has one
std::string GetStoreFakeValue(std::string_view sku, double price, double multiplier);  // to be struck through

rt::Value nativeProduct(std::string_view sku);  // {price, localizedPrice, currencySymbol}, or absent

}  // namespace game::StoreUtils
