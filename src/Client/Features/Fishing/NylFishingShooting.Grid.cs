/*
 * Divides the table into cells, each of which lets one net through in half a second. OnCreated
 * fills RectMap through BuildGrid, OnGenerateNets asks TakeCell only for nets with optimize set,
 * and OnDestroyed hands the cells back through ReturnGrid. The cells are borrowed from
 * NylCircularData, so the table must not touch them after that.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A grid over the table that can keep nets from piling up in one place.</summary>
public sealed partial class NylFishingShooting
{
    public const int Columns = 15, Rows = 8;
    const int BusyMilliseconds = 500;

    static readonly Rect SceneRect = new(-1218, -562.5f, 2436, 1125);

    readonly HashSet<FishingRect> RectMap = [];

    [Setting]
    public Transform? RectRoot { get; set; }

    void BuildGrid()
    {
        var size = SceneRect.Size / new Vector2(Columns, Rows);
        for (int row = 1; row <= Rows; row++)
        {
            for (int column = 1; column <= Columns; column++)
            {
                // The mark is cleared here because a cell handed back while busy is not freed by
                // its timer once the table is gone.
                var cell = NylCircularData.GetFishingRectQueue();
                (cell.OffsetX, cell.OffsetY, cell.bit) = (column, row, false);
                // Each cell measures 162.4 by 140.625, so column 2 of row 1 starts at (-1055.6,
                // -562.5).
                cell.NewRect = new Rect(SceneRect.Min + size * new Vector2(column - 1, row - 1), size);
                cell.Node = new SceneObject($"{column}_{row}", RectRoot).Transform;
                cell.Node.LocalPosition = new Vector3(cell.NewRect.Min, 0);
                RectMap.Add(cell);
            }
        }
    }

    void ReturnGrid()
    {
        foreach (var cell in RectMap)
            NylCircularData.Enquene(cell);
        RectMap.Clear();
    }

    /// <summary>False where a net has just opened, and outside of the grid.</summary>
    bool TakeCell(Vector3 position)
    {
        var point = Transform.ToLocal(position).AsVector2();
        // A point outside the grid finds null, which fails this match just as a busy cell does.
        if (RectMap.FirstOrDefault(cell => cell.NewRect.Contains(point)) is not { bit: false } free)
            return false;
        free.bit = true;
        NylGameCore.Instance!.TimerMgr.AfterMilliseconds(BusyMilliseconds, () =>
        {
            if (this.Exists())
                free.bit = false;
        });
        return true;
    }

    public sealed class FishingRect
    {
        /// <summary>A net has just opened here.</summary>
        public bool bit;

        /// <summary>Column and row, from 1.</summary>
        public int OffsetX, OffsetY;

        public Rect NewRect;
        public Transform? Node;
    }
}
