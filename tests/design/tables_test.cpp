#include <gtest/gtest.h>

#include "design/DesignHelper.h"
#include "design/tables/DesignTable.h"

TEST(DesignTables, AllLoad) {
#define TABLE(name, columns) EXPECT_GT(designTable<DesignRows::name>().size(), 0) << #name;
#include "design/tables/DesignRows.def"
#undef TABLE
}

TEST(DesignTables, BrokenOneNamesItsLine) {
    auto load = [](std::string csv) -> std::string {
        try {
            DesignTable<DesignRows::advices> table("id,text,text_id\n" + csv);
            return table.at(0).text;
        } catch (const std::exception& e) {
            return e.what();
        }
    };
    const std::string types = "int,text,text\n";
    EXPECT_EQ(load(types + "0,\" one, two \",\"\"\n1,\"\",\"\""), " one, two ");
    struct {
        std::string csv, error;
    } cases[] = {
        {"int,text,float\n", "line 2: \"float\" stands where \"text\" belongs"},
        {types + "0,\"a\"\n", "line 3: too few cells"},
        {types + "0,\"a\",\"b\",1\n", "line 3: too many cells"},
        {types + "0,\"a\",\"b\"\n1.5,\"a\",\"b\"\n", "line 4: \"1.5\" is no number for id"},
        {types + "0,\"a,b\n", "line 3: text without its end"},
        {types, "has 0 rows, but no row 0"},
    };
    for (const auto& c : cases) EXPECT_NE(load(c.csv).find(c.error), std::string::npos) << load(c.csv);
}
