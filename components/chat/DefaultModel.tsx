import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Card, ListRow, ThemedText } from '@/components/ui';
import { getAgentLlmModels, type JoinedAgent, updateJoinedAgentConfig } from '@/lib/api/agents';
import { labelForProvider } from '@/lib/chat/models';
import { type ChangeableLoad, isAwaited, useLoad } from '@/lib/load';
import { toast } from '@/lib/platform/toast';
import { useBusy } from '@/lib/use-busy';
import { ProviderPicker } from './ProviderPicker';

type Props = { join: JoinedAgent; onSaved: ChangeableLoad<JoinedAgent[]>['change'] };

/** Whose model answers in every new conversation with an assistant. */
export function DefaultModel({ join, onSaved }: Props) {
  const models = useLoad(getAgentLlmModels.orThrow, {}, { once: true });
  const [isChoosing, setChoosing] = useState(false);
  const saving = useBusy(
    async (preferred_model: string) => {
      const { profile } = await updateJoinedAgentConfig.orThrow({ join_id: join.id, preferred_model });
      await onSaved((agents) => agents.map((one) => (one.id === join.id ? { ...one, profile } : one)));
      setChoosing(false);
      toast('默认模型已更新');
    },
    { failed: '保存失败' },
  );
  return (
    <Card>
      <ListRow
        title="对话模型（默认）"
        right={
          <ThemedText type="link" style={styles.model}>
            {isAwaited(models)
              ? ''
              : labelForProvider(models.data ?? [], join.profile?.preferred_model?.trim())}
          </ThemedText>
        }
        busy={saving.busy}
        onPress={() => setChoosing(true)}
      />
      <ThemedText type="hint" style={styles.note}>
        保存后在对话中默认使用；聊天页顶栏可随时临时切换。
      </ThemedText>
      <ProviderPicker
        visible={isChoosing}
        onClose={() => setChoosing(false)}
        title="选择默认对话模型"
        models={models}
        none={{ title: '系统默认', hint: '不指定供应方，由服务端配置决定' }}
        closeTitle="取消"
        busy={saving.busy}
        onChoose={saving.run}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  model: { fontSize: 13 },
  note: { paddingHorizontal: 16, paddingBottom: 12 },
});
