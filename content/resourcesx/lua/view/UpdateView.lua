local UpdateView = {}

function UpdateView:OnInit()
    self:OnClick('Panel/Close', self.Close)
end

-- 1 brings new resources, 2 a new package of the whole game.
function UpdateView:OnShow(kind)
    CS.NylLuaUtils.GoToUpdateRes(self.root, 'Panel/Update', kind)
end

return UpdateView
