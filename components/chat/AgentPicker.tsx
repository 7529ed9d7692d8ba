/*
 * Shows the joined assistants in a card, with a check at the current one, and a last row that
 * leads to the full list. It keeps no state: the page decides when it is visible and what follows
 * a choice.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { Button, CenterCard, Icon, ListRow, ThemedText } from '@/components/ui';
import type { JoinedAgent } from '@/lib/api/agents';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  visible: boolean;
  onClose: () => void;
  agents: JoinedAgent[];
  /**
   * Null matches no row, so each assistant can be chosen.
   */
  currentId: number | null;
  onChoose: (agent: JoinedAgent) => void;
  /** Opens the assistants with what they have said. */
  onOpenList: () => void;
};

/** Goes on with another assistant, in a conversation of its own. */
export function AgentPicker({ visible, onClose, agents, currentId, onChoose, onOpenList }: Props) {
  const { primary } = usePalette();
  return (
    <CenterCard visible={visible} onClose={onClose} title="切换助手">
      <ScrollView style={styles.rows}>
        {agents.map((agent, place) => {
          // The current assistant gets no onPress, so tapping it can't begin a new conversation
          // with the same one.
          const isCurrent = agent.id === currentId;
          return (
            <ListRow
              key={agent.id}
              divided={place > 0}
              left={<ThemedText style={styles.emoji}>{agent.agent.emoji || '🤖'}</ThemedText>}
              title={agent.effective_name || agent.agent.name || 'AI 助手'}
              subtitle={agent.agent.description ?? undefined}
              right={isCurrent ? <Icon name="checkmark" size={20} color={primary} /> : null}
              onPress={isCurrent ? undefined : () => onChoose(agent)}
            />
          );
        })}
        <ListRow divided title="我的 AI 助手" subtitle="看看谁有新回复" onPress={onOpenList} />
      </ScrollView>
      <Button kind="soft" title="关闭" onPress={onClose} />
    </CenterCard>
  );
}

/**
 * Without growth the list is as short as its rows, and from 420 on it scrolls. The negative margin
 * widens it by 16 on either side.
 */
const styles = StyleSheet.create({
  rows: { maxHeight: 420, flexGrow: 0, marginHorizontal: -16 },
  emoji: { fontSize: 22, lineHeight: 30 },
});
