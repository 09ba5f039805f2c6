/*
 * Plain records for store products, orders and the answers that carry them. Each has a property
 * table that pairs JSON keys with fields, and XQKVObject walks that table both to write a record
 * and to fill one. The answer records derive from XQResult and append its table to their own, so
 * the code and the message sit in the same flat object as the order or the list.
 */
#pragma once

#include "sdk/records/XQResult.h"

namespace brigade
{

struct XQProduct
{
    SdkText ProductId{};
    SdkText Title{};
    SdkText Description{};
    SdkText Currency{};
    SdkText Price{}; ///< as the store shows it
    // Not optional, so it is written even when it is 0, and a missing or unreadable amount cannot
    // be told from a price of 0.
    float Amount = 0;
    SdkText Payload{}; ///< what the game attaches to a purchase

    static auto Properties()
    {
        return std::tuple{SdkProperty{"productId", &XQProduct::ProductId},
                          SdkProperty{"title", &XQProduct::Title},
                          SdkProperty{"description", &XQProduct::Description},
                          SdkProperty{"currency", &XQProduct::Currency},
                          SdkProperty{"price", &XQProduct::Price},
                          SdkProperty{"amount", &XQProduct::Amount},
                          SdkProperty{"payload", &XQProduct::Payload}};
    }
};

struct XQOrder
{
    SdkText ProductId{};
    SdkText ProductName{};
    SdkText OrderId{};
    SdkText Payload{};
    SdkText QvId{};
    SdkText PlayerId{};
    SdkText ServerId{};
    float Amount = 0;
    SdkText Currency{};
    SdkText TransactionId{};

    static auto Properties()
    {
        return std::tuple{
            SdkProperty{"productId", &XQOrder::ProductId}, SdkProperty{"productName", &XQOrder::ProductName},
            SdkProperty{"orderId", &XQOrder::OrderId},     SdkProperty{"payload", &XQOrder::Payload},
            SdkProperty{"qvId", &XQOrder::QvId},           SdkProperty{"playerId", &XQOrder::PlayerId},
            SdkProperty{"serverId", &XQOrder::ServerId},   SdkProperty{"amount", &XQOrder::Amount},
            SdkProperty{"currency", &XQOrder::Currency},   SdkProperty{"transactionId", &XQOrder::TransactionId}};
    }
};

struct XQPaymentResult : XQResult
{
    // Stays empty when the key is missing or null. An object fills it, and a plain value such as a
    // text still leaves a default order here.
    std::optional<XQOrder> Order{};

    static auto Properties()
    {
        return std::tuple_cat(std::tuple{SdkProperty{"order", &XQPaymentResult::Order}}, XQResult::Properties());
    }
};

struct XQProductsResult : XQResult
{
    // Missing or null leaves this empty, while a value that is no list leaves an empty vector.
    // Null elements are dropped, and an element that is no object throws.
    std::optional<std::vector<XQProduct>> Products{};

    static auto Properties()
    {
        return std::tuple_cat(std::tuple{SdkProperty{"products", &XQProductsResult::Products}}, XQResult::Properties());
    }
};

struct XQOrdersResult : XQResult
{
    std::optional<std::vector<XQOrder>> Orders{};

    static auto Properties()
    {
        return std::tuple_cat(std::tuple{SdkProperty{"orders", &XQOrdersResult::Orders}}, XQResult::Properties());
    }
};

} // namespace brigade
