/*
 * Lets a brain effect take several pairs of index and item kinds as one list argument.
 */
using QuillfenVR.Brain;

/// <summary>Kinds of items for several places.</summary>
public class IndicesWithWorldItemDataParameterLists() : ParameterList<IndexWithWorldItemDataParameterList>("amount", "Index With World Item Data Parameter List ")
{
    public IndexWithWorldItemDataParameterList[] IndicesWithWIDParameterLists => Items;
}
