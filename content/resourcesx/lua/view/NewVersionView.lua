local NewVersionView = {}

function NewVersionView:OnInit()
    self:CanBeClosed()
    self:OnClick('Panel/Get', function()
        self:Close()
        CS.NylLuaUtils.OnOpenUrl(self.address)
    end)
end

function NewVersionView:OnShow(address)
    self.address = address
end

return NewVersionView
