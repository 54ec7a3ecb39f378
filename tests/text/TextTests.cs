/*
 * Checks text from the laying of letters up to the drawn component: line breaks, shrinking,
 * bounds, fonts and the glyph atlas. The layout tests call TextLayout.Lay directly and read its
 * Letters, while those of Engine.Text set properties and read the result without stepping the
 * world. Wording and GlyphAtlas are static and shared beyond a single test, so a test that sets a
 * wording must take it back.
 */
using System.Text;

namespace Tidewick.Tests.Text;

public sealed class TextTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Room 0 means no limit. Unknown tags and a lone &lt; stay as text, while a closing tag with
    /// nothing to close disappears. In the full stop case five characters of about 0.1 m would fit
    /// into 0.51 m, but that would leave the stop alone, so the fourth ends the line.
    /// </summary>
    [Theory] // text, metres of room, the lines that come out; letters are 0.1 m high
    [InlineData("Pick up the mug", 0f, "Pick up the mug")]
    [InlineData("Pick up the mug", 0.45f, "Pick up |the mug")]
    [InlineData("Pick\nup\n", 0f, "Pick\n|up\n|")]
    [InlineData("Unbelievable", 0.3f, "Unbeli|evable")] // too long for any line
    [InlineData("<b>Pick</b> up the <size=50%>mug</size>", 0.45f, "Pick up |the mug")]
    [InlineData("1 < 2 <nonsense> </b>", 0f, "1 < 2 <nonsense> ")]
    [InlineData("貝がらをひろう。", 0.31f, "貝がら|をひろ|う。")]
    [InlineData("貝をひろう。", 0.51f, "貝をひろ|う。")] // a full stop never starts a line
    [InlineData("바다 에서 놀자", 0.35f, "바다 |에서 |놀자")] // Korean breaks at blanks only
    public void BreaksLines(string text, float room, string lines)
    {
        var layout = new TextLayout();
        layout.Lay(text, new TextFormat { font = Font.Standard, size = 0.1f, room = room, readsTags = true, lineSpacing = 1 });

        Assert.Equal(lines, LinesOf(layout, text));
        // A blank at the end of a line may stick out, as it isn't seen; the factor 1.001 allows
        // for rounding.
        Assert.All(layout.Letters.ToArray(), l => Assert.True(room == 0 || l.isBlank || l.place.x + l.advance <= room * 1.001f));
    }

    [Theory]
    [InlineData("Hot Orange Drink", false)]
    [InlineData("Hot Ice Cream Cone Berry Sauce Chocolate Sauce Strawberry Ice Cream Drink", true)]
    [InlineData("Hot Stew", true)] // longer in the guest's language
    public void WhatIsTooLongForItsBoardIsWrittenSmaller(string text, bool isSmaller)
    {
        var layout = new TextLayout();
        var format = new TextFormat { font = Font.Standard, size = 0.1f, room = 1f, height = 0.38f, readsTags = true, lineSpacing = 1, shrinks = true };
        // Lay itself looks up the wording: "Hot Stew" would easily fit, so only its long
        // replacement can make the letters smaller.
        Wording.Use(new() { ["Hot Stew"] = "Warm Broth Cooked From Potatoes Carrots Onions Leeks And Very Many Peas" }, null);
        layout.Lay(text, format);
        // Taken back before the assertions, so that a failing one doesn't leave the wording to
        // other tests.
        Wording.Use(null, null);
        Assert.InRange(layout.Bounds.height, 0f, format.height);
        Assert.Equal(isSmaller, layout.Letters[0].size < format.size);
    }

    /// <summary>
    /// No step lies between setting and reading, so the bounds must follow each change at once. Two
    /// lines are twice as high as one, a left margin of 0.05 moves Min.x from 0 to 0.05, and double
    /// size doubles the height.
    /// </summary>
    [Fact]
    public void KnowsItsBoundsInTheSameFrame()
    {
        var text = world.Make<Engine.Text>();
        text.Align = TextAlign.Left;
        text.Value = "Hi";
        var small = text.TextBounds;
        text.Value = "Hi there\nand here";
        var large = text.TextBounds;

        Assert.Equal(2, text.LineCount);
        Assert.True(large.Size.x > small.Size.x * 2 && MathF.Abs((large.Size.y / small.Size.y) - 2) < 0.01f);
        Assert.Equal(0, large.Min.x, 3);

        text.Margins = new(0.05f, 0, 0, 0);
        Assert.Equal(0.05f, text.TextBounds.Min.x, 3);

        text.Size *= 2;
        Assert.Equal(large.Size.y * 2, text.TextBounds.Size.y, 3);
    }

    [Fact]
    public void IsReadFromBothSidesOfABoard()
    {
        var text = Assets.Load<SceneObject>("Resort/Signpost").Copy().Transform.Find("Words").Get<Engine.Text>();
        text.Value = "Beach";
        var bounds = text.TextBounds;
        Assert.Equal(0, bounds.Min.z, 3);
        // Bounds of the front writing alone would be flat and end near 0.
        Assert.InRange(bounds.Max.z, 0.14f, 0.18f); // behind the pole, and the other board
    }

    [Theory]
    [InlineData("Standard", "The quick brown fox: 0123456789 €12.50 – “Crème brûlée”, mañana, Größe!")]
    [InlineData("Japanese", "写真をとって、料理を楽しもう！「温泉」へようこそ…々ヴァ")]
    [InlineData("Korean", "환영합니다! 바닷가에서 조개를 주워 보세요. 얇게 썰어 볶음밥")]
    [InlineData("Chinese", "欢迎来到度假村！请把烤好的面包放到盘子里，谢谢。滑雪、钓鱼、编织")]
    public void HasEveryLetterOfItsLanguage(string family, string text)
    {
        var font = Assets.Load<Font>(family);
        // Goes by runes, so a character made of two chars is looked up as one. FaceFor picks the
        // face, which must really have the letter.
        Assert.All(text.EnumerateRunes(), rune => Assert.True(font.FaceFor(rune.Value).Has(rune.Value), $"{rune} is missing"));
    }

    [Fact]
    public void ChangesEveryFrameWithoutGarbage()
    {
        var text = world.Make<Engine.Text>();
        string[] values = ["Score: 1207", "Score: <b>1208</b>", "点数 38"];
        var list = new DrawList();
        // Ten rounds of the three values, so that buffers and glyphs needed once are there before
        // counting begins.
        Show(30);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Show(300);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Show(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                // Neighbouring values differ, so each frame brings a real change; they are
                // ready-made strings, so the test adds no garbage of its own.
                text.Value = values[i % values.Length];
                list.Begin(Vector3.Zero);
                text.Emit(list);
            }
        }
    }

    [Fact]
    public void OutlivesAFullAtlas()
    {
        var face = Font.Standard.FaceFor('漢');
        int version = GlyphAtlas.Version;
        // Asks for new glyphs until the atlas changes its version. The limit of 8000 ends the loop
        // if that never happens, and the next assertion then fails.
        for (int glyph = 300; GlyphAtlas.Version == version && glyph < 8000; glyph++) GlyphAtlas.Get(face, (ushort)glyph);
        Assert.True(GlyphAtlas.Version > version);

        // Whoever draws now finds new pictures, and they don't overlap.
        var pictures = "Tidewick".Distinct().Select(c => Picture(c).Uv).ToArray();
        // Distinct leaves 7 letters, because the second i would get the same picture and overlap
        // the first.
        Assert.All(pictures, p => Assert.True(p.width > 0));
        // k stays below i, so each of the 21 pairs is compared once and no picture with itself.
        for (int i = 0; i < pictures.Length; i++)
            for (int k = 0; k < i; k++) Assert.False(pictures[i].Overlaps(pictures[k]));

        // The atlas is asked by face and glyph number, so one letter is laid out to learn both.
        static GlyphPicture Picture(char c)
        {
            var layout = new TextLayout();
            layout.Lay([c], new TextFormat { font = Font.Standard, size = 1, lineSpacing = 1 });
            return GlyphAtlas.Get(layout.Letters[0].face, layout.Letters[0].glyph);
        }
    }

    /// <summary>The text without its tags, a bar between two lines.</summary>
    private static string LinesOf(TextLayout layout, string text)
    {
        // Rebuilds the text from the laid letters. Each knows its index in the source, so tags
        // drop out by themselves. Needs at least one letter.
        var result = new StringBuilder();
        float y = layout.Letters[0].place.y;
        foreach (var letter in layout.Letters)
        {
            // y falls from line to line; 0.05 is half the letter size used here, so smaller shifts
            // don't count as a new line.
            if (letter.place.y < y - 0.05f) result.Append('|');
            y = letter.place.y;
            result.Append(text[letter.character]);
        }
        // After a final line break no letter follows to show the drop, so "up\n" gets its last bar
        // here.
        if (layout.Letters[^1].endsLine) result.Append('|');
        return result.ToString();
    }
}
