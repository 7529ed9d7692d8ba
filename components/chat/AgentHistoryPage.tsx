/*
 * Lists past conversations and opens the tapped one with an assistant that can go on with it. The
 * joined assistants are loaded around the rows, so a row can be tapped only when there is a list
 * to choose from.
 */
import { FlatList, StyleSheet } from 'react-native';
import { Loaded, Screen, SignedIn } from '@/components/ui';
import { getJoinedAgents, type JoinedAgent } from '@/lib/api/agents';
import type { ChatSessionRow } from '@/lib/api/chat';
import { chatWith } from '@/lib/chat/opening';
import { plannersChats } from '@/lib/chat/past-chats';
import { contextTypeOf } from '@/lib/chat/sessions';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { SessionRow } from './SessionRow';

const TITLE = '历史对话';
/** Conversations with the home and the schedule assistant, to go on with. */
export const AgentHistoryPage = () => (
  <SignedIn title={TITLE}>
    <History />
  </SignedIn>
);

function History() {
  const sessions = useLoad(plannersChats);
  const joined = useLoad(getJoinedAgents.orThrow);
  function open({ session_id, join_id }: ChatSessionRow, agents: JoinedAgent[]) {
    // Undefined when nothing is joined.
    const usual = agents.find(({ is_default }) => is_default) ?? agents[0];
    const contextType = contextTypeOf(session_id);
    const scheduler = agents.find(({ agent }) => agent.slug === 'schedule_assistant');
    const speaker = agents.find(({ id }) => id === join_id);
    // The session's own assistant comes first. If it is no longer joined, a schedule_planner
    // session goes to the schedule assistant where there is one, and any other session to the
    // default assistant, or else the first.
    const agent = speaker ?? ((contextType === 'schedule_planner' && scheduler) || usual);
    // With no assistant, or no context to be read from the session id, the tap does nothing.
    if (agent && contextType)
      openPath('/agent-chat/[joinId]', { ...chatWith(agent, session_id), contextType });
  }
  return (
    <Screen title={TITLE}>
      <Loaded load={joined}>
        {(agents) => (
          <Loaded
            load={sessions}
            empty={{ title: '暂无历史对话', description: '从首页进入 AI 学习助手开始新对话后，会出现在这里' }}
          >
            {(rows) => (
              <FlatList
                data={rows}
                keyExtractor={({ id }) => String(id)}
                contentContainerStyle={styles.page}
                renderItem={({ item }) => <SessionRow session={item} onPress={() => open(item, agents)} />}
              />
            )}
          </Loaded>
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { gap: 10, padding: 16 } });
