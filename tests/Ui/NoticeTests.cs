/*
 * Tests invitations that Invite raises on the client itself through EntityDeal, so that no second
 * player is needed. One test goes on clicking at a fixed pixel while a question appears there; the
 * other lets a question go unanswered and sends the same one again.
 */
using Oxnyl.Tests.Fishing;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>Questions of other players, which may come at any moment.</summary>
public sealed class NoticeTests
{
    [Fact]
    public void Shots_are_no_answer_to_a_question_that_appears_under_them()
    {
        using var table = new TableFixture();
        Invite(1, "Ann");
        table.Game.Await(Notice, "Ann");
        table.Game.RunFrames(40);
        // Measured while Ann's question is up. The clicks below go to this pixel, so the five
        // shots before Ben's question and the fifteen after it all fall there.
        var yes = PixelOf(Find(Notice, "Panel/Yes")!.Transform);
        table.Game.Click(Notice, "Panel/No");
        table.Game.Run(2);
        for (int shot = 0; shot < 20; shot++)
        {
            if (shot == 5)
                Invite(2, "Ben");
            table.Game.Click(yes);
            table.Game.RunFrames(9);
        }
        Assert.True(Says(Notice, "Ben"));
    }

    [Fact]
    public void Who_has_missed_an_invitation_is_asked_again()
    {
        using var game = new ClientFixture();
        game.EnterLobby();
        Invite(1, "Ann");
        game.Await(Notice, "Ann");
        game.RunUntil(() => !Views.GetViewActive(Notice));
        Invite(1, "Ann");
        game.Run(1);
        Assert.True(Says(Notice, "Ann"));
    }

    static void Invite(long inviter, string name) => EntityDeal.Instance.Implementation(EntityEventType.TeamInvitation, null, 1L, inviter, name);
}
