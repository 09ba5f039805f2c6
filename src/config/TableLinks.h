#pragma once

namespace google::protobuf
{
class Message;
} // namespace google::protobuf

namespace brigade
{

/// Resolves the foreign keys of rows by copying the rows they name. An id without a row leaves its field empty, or is
/// skipped in a list; the look-up has logged it.
class TableLinks
{
public:
    static void Order(google::protobuf::Message& row);
    static void Formula(google::protobuf::Message& row);
    static void SlotMachine(google::protobuf::Message& row);

    /// The end conditions of a stage. The challenge takes every one.
    static void Endless(google::protobuf::Message& row);

    /// An adventure only takes those that give stars.
    static void Pve(google::protobuf::Message& row);

    /// A school stage only takes those that have an id.
    static void School(google::protobuf::Message& row);
};

} // namespace brigade
