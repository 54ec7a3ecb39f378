/*
 * Checks how classes are found by name and how their members are listed. The two nested classes
 * serve as samples: their fields and the overridden Sum show what MemberTable keeps and in which
 * order.
 */
namespace Tidewick.Tests.Services;

public class ClassTableTests
{
    private class Base
    {
        protected int first = 1, second = 2;
        /// <summary>
        /// This one must stay out of Derived's list. Being private does not explain that alone, for
        /// own is private as well but declared in Derived itself.
        /// </summary>
        private readonly int hidden = 3;
        public virtual int Sum() => first + second + hidden;
    }

    private sealed class Derived : Base
    {
        private int own = 4;
        public override int Sum() => own + base.Sum();
    }

    /// <summary>
    /// A short name is enough, but a name with a namespace must match as a whole, and a kind that
    /// the class does not derive from rules it out. Nested classes carry a plus sign in their full
    /// name.
    /// </summary>
    [Theory] // name, kind, full name found
    [InlineData("BoxCollider", null, "Tidewick.Engine.BoxCollider")]
    [InlineData("BoxCollider", typeof(Collider), "Tidewick.Engine.BoxCollider")]
    [InlineData("BoxCollider", typeof(Asset), null)]
    [InlineData("Tidewick.Engine.BoxCollider", null, "Tidewick.Engine.BoxCollider")]
    [InlineData("Elsewhere.BoxCollider", null, null)]
    [InlineData("Derived", typeof(Base), "Tidewick.Tests.Services.ClassTableTests+Derived")]
    [InlineData("Tidewick.Tests.Services.ClassTableTests+Derived", null, "Tidewick.Tests.Services.ClassTableTests+Derived")]
    [InlineData("String", null, null)] // not one of ours
    public void FindsClassesByName(string name, Type kind, string found) => Assert.Equal(found, ClassTable.Find(name, kind)?.FullName);

    [Fact]
    public void ListsMembersOwnFirst()
    {
        Assert.Equal(["own", "first", "second"], MemberTable.Of(typeof(Derived)).Fields.Select(f => f.Name));
        Assert.Equal(typeof(Derived), Assert.Single(MemberTable.Of(typeof(Derived)).Methods, m => m.Name == "Sum").DeclaringType);
        Assert.Equal([typeof(Base), typeof(Derived)], ClassTable.All(typeof(Base)));
    }
}
