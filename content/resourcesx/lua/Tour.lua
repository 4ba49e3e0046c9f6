-- How far the player has come in the tour of tables/guide/Guide.txt.
local Tour = { Shot = 270003 }

function Tour.IsOver(step)
    local guide = CS.NylGameCore.Instance.GuideMgr:GetGuideData(step)
    return not guide or guide.IsOver
end

return Tour
