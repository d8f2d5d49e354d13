/*
 * Supplies the building blocks of record classes: a macro that writes a private field with a
 * virtual getter and setter, and a base class with a virtual destructor. The macro ends in a
 * public label, so members declared after it are public until the class says otherwise. Values go
 * in and out by value, which suits small types.
 */
#pragma once

#include "data/Lookup.h"

// A value of a table record with its two accessors: TABLE_PROPERTY(int, getId, setId, m_id, 0).
#define TABLE_PROPERTY(Type, getter, setter, field, initial)                                                           \
public:                                                                                                                \
    virtual Type getter() const                                                                                        \
    {                                                                                                                  \
        return field;                                                                                                  \
    }                                                                                                                  \
    virtual void setter(Type value)                                                                                    \
    {                                                                                                                  \
        field = value;                                                                                                 \
    }                                                                                                                  \
                                                                                                                       \
private:                                                                                                               \
    Type field = initial;                                                                                              \
                                                                                                                       \
public:

// Base of the records that are read from nested tables: copied and moved as values.
class TableRecord {
public:
    // Virtual, so deleting a derived record through a pointer to this base runs the derived
    // destructor too.
    virtual ~TableRecord() = default;

protected:
    // Protected, so a bare TableRecord can't be made or copied from outside, while derived records
    // can still be copied freely. Needed by name because the constructors below suppress the
    // implicit one.
    TableRecord() = default;
    TableRecord(const TableRecord&) = default;
    // The declared destructor suppresses the implicit moves, and declaring moves would delete the
    // implicit copies, so all four are spelled out.
    TableRecord(TableRecord&&) = default;
    TableRecord& operator=(const TableRecord&) = default;
    TableRecord& operator=(TableRecord&&) = default;
};
