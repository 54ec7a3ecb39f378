/*
 * Checks the mail files in four languages, and how mails are delivered and kept. The first test
 * parses the files with EmailText and BranchScript and follows the reply trees to their ends. The
 * second delivers mail by completing goals, saves the manager's state in one TestWorld and applies
 * it in a fresh one.
 */
using QuillfenVR.Saving;

namespace Tidewick.Tests.Computer;

/// <summary>The player's mail, and what it says.</summary>
public class EmailTests
{
    private static readonly string[] Languages = ["en-US", "ja-JP", "ko-KR", "zh-CN"];

    private static EmailManager Mail => EmailManager.Instance;
    private static string[] Delivered => [.. Mail.GetAllEmailRecords().Select(static r => r.EmailDataName)];

    [Fact]
    public void EveryEmailCanBeAnsweredInEveryLanguage()
    {
        foreach (string file in Directory.GetFiles(Path.Combine(Folders.Content, "Computer/Mail", Languages[0])))
        {
            Assert.NotNull(Assets.Load<EmailData>(Path.GetFileNameWithoutExtension(file)));
            foreach (string language in Languages)
            {
                // The path differs just in the language folder, so a missing translation makes
                // ReadAllText throw and fails the test.
                var text = EmailText.Parse(File.ReadAllText(file.Replace(Languages[0], language)));
                Assert.NotEmpty(text.Subject);
                Assert.InRange(text.Body.Split('\n').Length, 1, 10);
                var root = BranchScript.Parse(text.ResponseBranchScript);
                Assert.NotEqual(0, root.NumTargets);
                Check(root);
            }
        }

        // There are two keys.
        static void Check(BranchingTextNode node)
        {
            Assert.InRange(node.NumTargets, 0, 2);
            for (int i = 0; i < node.NumTargets; i++) Check(node.GetTarget(i));
        }
    }

    [Fact]
    public void MailComesAsMemoriesComeTogetherAndIsKept()
    {
        WorldItemState saved;
        using (var world = new TestWorld())
        {
            Resort.Open();
            Assert.Equal(["YouHaveMail", "MissingLunch"], Delivered);

            var first = Mail.GetAllEmailRecords()[0];
            Mail.SendPlayerReplyToEmail(first, "Dear Pip");
            Complete("WatchOnWrist"); // no memory
            Assert.Equal(2, Delivered.Length);
            Complete("BreakfastOutside");
            Assert.Equal("Hmmm", Delivered[^1]);

            saved = Mail.WorldItem.BuildWorldItemState(representsInstance: false);
        }
        using (var world = new TestWorld())
        {
            Resort.Open();
            saved.ApplyStateToExistingWorldItem(Mail.WorldItem);
            Assert.Equal(["YouHaveMail", "MissingLunch", "Hmmm"], Delivered);
            // Mails without a reply carry the text 0 in Reply, so HasReply is what tells them
            // apart from answered ones.
            Assert.Equal([("Dear Pip", true), ("0", false), ("0", false)], Mail.GetAllEmailRecords().Select(static r => (r.Reply, r.HasReply)));
            Assert.All(Mail.GetAllEmailRecords(), static r => Assert.NotNull(r.EmailData));

            for (int i = 0; i < 10; i++) Mail.SendNextEmailToPlayer();
            // Three are kept and ten more are asked for, but the total stops at eight: five are
            // sent and the other requests add nothing.
            Assert.Equal(8, Delivered.Length);
        }
    }
}
