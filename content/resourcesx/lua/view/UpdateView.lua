local UpdateView = {}

function UpdateView:OnInit()
    self:OnClick('Panel/Close', self.Close)
end

-- 1 brings new resources, 2 a new package of the whole game.
function UpdateView:OnShow(kind)
    self:SetActive('Panel/Update', true)
    CS.NylLuaUtils.GoToUpdateRes(self.root, 'Panel/Update', kind)
end

-- A closed update ends at once: the game would begin anew under the player's hands.
function UpdateView:OnHide()
    self:SetActive('Panel/Update', false)
end

return UpdateView
