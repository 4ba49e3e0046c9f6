local SoonView = {}

local PLACES = {
    [52031] = { title = 'Rewards', message = 'Daily rewards begin soon. Come back and see!' },
}

function SoonView:OnInit()
    local place = PLACES[self.id]
    self:Write('Panel/Ribbon/Title', place.title)
    self:Write('Panel/Message', place.message)
    self:CanBeClosed()
end

return SoonView
