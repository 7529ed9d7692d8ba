import { useState } from 'react';
import { Card, ListRow, Toggle } from '@/components/ui';
import { type JoinedAgent, type ToolsConfig, updateJoinedAgentConfig } from '@/lib/api/agents';
import type { AgentToolRow } from '@/lib/chat/tools';
import { alert } from '@/lib/platform/dialog';
import { toast } from '@/lib/platform/toast';
import { useBusy } from '@/lib/use-busy';

type Props = {
  /** The assistant whose tools they are; undefined where it isn't one of the learner's. */
  join: JoinedAgent | undefined;
  tools: AgentToolRow[];
  onSaved: (join: JoinedAgent) => void;
};

/** Gives an assistant its tools, and takes them away, one at a time. */
export function ToolSwitches({ join, tools, onSaved }: Props) {
  /** What was pressed shows at once. */
  const [turned, setTurned] = useState<AgentToolRow | null>(null);
  const rows = tools.map((tool) => (tool.key === turned?.key ? turned : tool));
  const saving = useBusy(
    async (tool: AgentToolRow) => {
      if (!join) return alert('保存失败', '未找到当前会话对应的 Agent');
      setTurned(tool);
      const { strict = true } = { ...join.agent.tools_config, ...join.personal_config?.tools_config };
      const tools_config: ToolsConfig = { strict };
      for (const { key, enabled } of tools.map((one) => (one.key === tool.key ? tool : one)))
        if (enabled) tools_config[key] = true;
      const personal_config = { ...join.personal_config, tools_config };
      await updateJoinedAgentConfig
        .orThrow({ join_id: join.id, personal_config })
        .finally(() => setTurned(null));
      onSaved({ ...join, personal_config });
      toast(tool.enabled ? '已添加工具' : '已移除工具');
    },
    { failed: '保存失败', otherwise: '工具配置保存失败，请重试' },
  );
  return (
    <Card>
      {rows.map((tool, place) => (
        <ListRow
          key={tool.key}
          divided={place > 0}
          title={tool.label}
          right={
            <Toggle
              label={tool.label}
              value={tool.enabled}
              onChange={(enabled) => saving.run({ ...tool, enabled })}
            />
          }
        />
      ))}
    </Card>
  );
}
