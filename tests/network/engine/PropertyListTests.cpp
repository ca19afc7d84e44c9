/*
 * Loads small XML texts into property lists and reads them back by name and type, then checks
 * which texts are refused. Loaded builds a whole document around the entries, so a case shows just
 * what matters to it. The last test turns to the loader that keeps lists under names.
 */
#include <gtest/gtest.h>

#include "network/engine/PropertyList.h"

using namespace ixengine::foundation;

namespace {

PropertyList Loaded(const std::string& entries) {
    PropertyList list;
    list.Load("<?xml version=\"1.0\" encoding=\"Shift-JIS\"?>\n<PropertyList>" + entries + "</PropertyList>");
    return list;
}

}

TEST(PropertyList, GivesAValueOnlyAsItsOwnType) {
    // Spaces and a plus sign are fine around a number, the element's own name and extra attributes
    // don't matter, and an unknown type such as U32 loads without an error.
    PropertyList list = Loaded(R"(
        <Property Name="Size" Type="u32" Value=" +1024 "/>
        <Property Name="Shift" Type="s8" Value="-128"/>
        <Property Name="Rate" Type="float" Value="0.5"/>
        <Property Name="On" Type="bool" Value="True"/>
        <Other Name="Name" Type="string" Value=" 竜 " Also="this"/>
        <Property Name="Unknown" Type="U32" Value="5"/>)");
    EXPECT_EQ(list.GetValue<uint32_t>("Size"), 1024u);
    // Asking for another type gives that type's zero, while an unknown name throws. Names are
    // case-sensitive, so "size" is unknown.
    EXPECT_EQ(list.GetValue<int32_t>("Size"), 0);
    EXPECT_EQ(list.GetValue<int8_t>("Shift"), -128);
    EXPECT_EQ(list.GetValue<float>("Rate"), 0.5f);
    EXPECT_TRUE(list.GetValue<bool>("On"));
    EXPECT_EQ(list.GetValue<std::string>("Name"), " 竜 ");
    EXPECT_EQ(list.GetValue<uint32_t>("Unknown"), 0u);
    EXPECT_THROW(list.GetValue<uint32_t>("size"), Platform::ArgumentError);

    const PropertyList copy = list;
    // The property takes over the type of the new value, here from u32 to a signed number.
    // SetValue changes existing properties and adds none, and the copy made before keeps 1024.
    EXPECT_TRUE(list.SetValue("Size", int32_t{-1}));
    EXPECT_FALSE(list.SetValue("Missing", true));
    EXPECT_EQ(list.FindProperty("Missing"), nullptr);
    EXPECT_EQ(list.GetValue<int32_t>("Size"), -1);
    EXPECT_EQ(copy.GetValue<uint32_t>("Size"), 1024u);
}

TEST(PropertyList, RefusesWhatItCannotRead) {
    // In order: no value, 256 where a u8 ends at 255, a letter after the digits, a bool as a
    // digit, a name used twice, and broken XML.
    for (const char* entries :
         {R"(<Property Name="a" Type="u32"/>)", R"(<Property Name="a" Type="u8" Value="256"/>)",
          R"(<Property Name="a" Type="u32" Value="1x"/>)", R"(<Property Name="a" Type="bool" Value="1"/>)",
          R"(<Property Name="a" Type="u8" Value="1"/><Property Name="a" Type="u8" Value="1"/>)",
          R"(<Property Name="a")"})
        EXPECT_THROW(Loaded(entries), Platform::ArgumentError) << entries;
}

TEST(ResourceLoader, KeepsTheFirstResourceOfAName) {
    const auto first = std::make_shared<PropertyList>();
    EXPECT_TRUE(ResourceLoader::AddResource("ResourceLoaderTest", first));
    EXPECT_FALSE(ResourceLoader::AddResource("ResourceLoaderTest", std::make_shared<PropertyList>()));
    // Compares pointers, so an equal but different list would not pass.
    EXPECT_EQ(ResourceLoader::FindResource<PropertyList>("ResourceLoaderTest"), first);
    EXPECT_EQ(ResourceLoader::FindResource<PropertyList>("missing"), nullptr);
}
