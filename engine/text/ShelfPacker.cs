namespace Tidewick.Engine;

/// <summary>Finds places for small pictures on a large one: rows of about equal height, filled from the left.</summary>
internal sealed class ShelfPacker(int width, int height)
{
    private const int Gap = 1;
    private readonly List<(int Y, int Height, int Used)> shelves = [];
    private int top;

    public bool TryPlace(int w, int h, out int x, out int y)
    {
        int best = -1;
        for (int i = 0; i < shelves.Count; i++)
        {
            var shelf = shelves[i];
            bool fits = shelf.Height >= h && shelf.Used + w <= width;
            // A tall shelf is kept for tall ones.
            if (fits && shelf.Height <= h + (h / 4) + 2 && (best < 0 || shelf.Height < shelves[best].Height)) best = i;
        }
        if (best < 0 && w <= width && top + h <= height)
        {
            best = shelves.Count;
            shelves.Add((top, h, 0));
            top += h + Gap;
        }
        if (best < 0) best = shelves.FindIndex(s => s.Height >= h && s.Used + w <= width);
        (x, y) = (0, 0);
        if (best < 0) return false;

        var (shelfY, shelfHeight, used) = shelves[best];
        (x, y) = (used, shelfY);
        shelves[best] = (shelfY, shelfHeight, used + w + Gap);
        return true;
    }

    public void Clear()
    {
        shelves.Clear();
        top = 0;
    }
}
