/*
 * Holds one conversation with an assistant on screen, from its stored messages down to the input
 * at the foot. The stored messages are loaded first, because the inner component takes them as its
 * starting state; from then on the conversation object holds messages, stage, provider and unsent
 * words, and the page reads them from its stores. What is being written lives in the draft. A send
 * goes from the draft to the conversation, and only when that yields a turn is the draft let go
 * and the list scrolled. Another assistant or session is reached by replacing the route.
 */
import { type Href, router, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { Icon, IconButton, Loaded, Screen, Settled, SignedIn, Tap, ThemedText } from '@/components/ui';
import { type ChatAttachment, getAgentLlmModels, getJoinedAgents } from '@/lib/api/agents';
import { setCardStatus } from '@/lib/api/chat';
import type { PluginCard } from '@/lib/chat/cards';
import { type ChatMessage, newMessage } from '@/lib/chat/messages';
import { labelForProvider } from '@/lib/chat/models';
import { chatWith, newChatWith } from '@/lib/chat/opening';
import { ownLooks } from '@/lib/chat/own-look';
import { contextTypeOf } from '@/lib/chat/sessions';
import { storedMessages, useConversation } from '@/lib/chat/use-conversation';
import { useDraft } from '@/lib/chat/use-draft';
import { useVisible } from '@/lib/hidden-content';
import { resolveMiniProgramRoute } from '@/lib/launchers/mini-apps';
import { useLoad } from '@/lib/load';
import { openPath, openWebPage } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { alert, alertError } from '@/lib/platform/dialog';
import { useStore } from '@/lib/store';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';
import { AgentPicker } from './AgentPicker';
import { ChatInput } from './ChatInput';
import { ChatMessageList } from './ChatMessageList';
import { Connecting } from './Connecting';
import { EventPanel } from './EventPanel';
import type { FootListHandle } from './FootList';
import { HistoryDrawer } from './HistoryDrawer';
import { HomeWelcome } from './HomeWelcome';
import { MadeFiles } from './MadeFiles';
import { Message } from './Message';
import { ProviderPicker } from './ProviderPicker';
import { UploadBar } from './UploadBar';

/** What a chat opens with. */
export type ChatRoute = {
  /**
   * Null where no joined assistant is meant: the picker then marks no row as current, and the line
   * with the model is left out.
   */
  joinId: number | null;
  title: string;
  sessionId: string;
  welcomeMessage: string;
  emoji: string;
  avatarUrl: string;
  isCompanion: boolean;
  contextType: string;
  /**
   * Reaches the draft only when the session has no stored messages, as do initialFiles.
   */
  autoPrompt: string;
  chatMode: string;
  initialFiles: ChatAttachment[];
};

/** A conversation with one assistant. */
export function AgentChatPage(route: ChatRoute) {
  // Chat is mounted only once the data is there, since it keeps its first messages from the first
  // render. A session without messages still counts as loaded, as an empty array is truthy.
  const stored = useLoad(storedMessages, { session: route.sessionId }, { once: true });
  return (
    <SignedIn title={route.title}>
      {stored.data ? (
        <Chat route={route} stored={stored.data} />
      ) : (
        <Screen title={route.title}>
          <Loaded load={stored}>{() => null}</Loaded>
        </Screen>
      )}
    </SignedIn>
  );
}

const HOME = 'home_assistant';
/** Learners don't look into how an answer is made. */
const SHOWS_EVENT_TOGGLE = false;
type ChatProps = { route: ChatRoute; stored: ChatMessage[] };

function Chat({ route, stored }: ChatProps) {
  const { joinId, title, sessionId, welcomeMessage, emoji, isCompanion, contextType } = route;
  const isHome = contextType === HOME;
  // Goes by what is stored, so a chat that shows nothing but its welcome still counts as new.
  const isNew = !stored.length;
  const userId = usePerson()?.id ?? 0;
  // Made once, so that later renders hand on the same array and the welcome stays one message.
  // Home gets no welcome here: its list has to stay empty for HomeWelcome to take its place.
  const [first] = useState(() =>
    isNew && welcomeMessage && !isHome ? [newMessage('assistant', { content: welcomeMessage })] : stored,
  );
  // With twelve stored messages and an autoPrompt of "hi", this brings an empty text and no files;
  // with none stored, it brings "hi" and the files of the route.
  const brought = { text: isNew ? route.autoPrompt : '', files: isNew ? route.initialFiles : [] };
  const conversation = useConversation({ ...route, userId, messages: first, initialFiles: brought.files });
  const messages = useStore(conversation.messages);
  const visible = useVisible();
  const stage = useStore(conversation.stage);
  const provider = useStore(conversation.provider);

  const models = useLoad(getAgentLlmModels.orThrow, {}, { once: true });
  // Empty while loading, which also keeps the title from opening the picker.
  const agents = useLoad(getJoinedAgents.orThrow).data ?? [];
  const agent = agents.find(({ id }) => id === joinId);
  // The looks are asked for as a list and come back as one, so the single answer is the first. An
  // id of 0 is turned into null.
  const look = useLoad(ownLooks, [{ joinId: joinId || null, isCompanion, sessionId, title }]).data?.[0];
  // An empty address falls through to the next, hence || and not ??. The settings are given this
  // picture, while the messages show the learner's own look where there is one.
  const assistantAvatar = route.avatarUrl || agent?.agent.avatar_url || '';
  const avatar = look?.avatar || assistantAvatar;
  // One state for the three panels, so that two are never open together.
  const [opened, open] = useState<'agents' | 'models' | 'history' | null>(null);
  const close = () => open(null);
  const [showsEvents, showEvents] = useState(false);

  const navigation = useNavigation();
  const list = useRef<FootListHandle>(null);
  // The key is made of assistant and context, such as "12 home_assistant", and leaves out the
  // session. The picker below builds the key for moveTo in the same way, so the two have to change
  // together.
  const draft = useDraft(`${joinId} ${contextType}`, brought, conversation.log);
  // Unsent words go back into the draft only when it has neither text nor files, so that nothing
  // written meanwhile is overwritten. As an effect event it reads the draft of the latest render,
  // though the subscription below is not renewed with each one.
  const takeBack = useEffectEvent((unsent: ReturnType<typeof conversation.unsent.get>) => {
    if (unsent && !draft.text && !draft.files.length) draft.put(unsent);
  });
  // What subscribe returns serves as the clean-up, so the listener goes when the conversation
  // changes or the page is left.
  useEffect(() => conversation.unsent.subscribe(() => takeBack(conversation.unsent.get())), [conversation]);
  function send() {
    Keyboard.dismiss();
    // While a file is being uploaded nothing is sent, and the draft stays for another try.
    if (draft.progress) return alert('正在上传', '文件上传完成后再发送');
    const turn = conversation.sendTurn(draft.text, draft.files, draft.forgetSent);
    // Without a turn the steps below are left out, so the draft isn't let go for a message that
    // was not begun.
    if (!turn) return;
    draft.letGo(sessionId, turn);
    // The list isn't there while HomeWelcome is shown, so the ref can be null on the first send
    // from home.
    list.current?.scrollToFoot();
  }
  // Route params travel as text, so a null id becomes an empty string and the flag becomes 1 or 0.
  // The title is the assistant's, without the learner's remark.
  const openSettings = () =>
    openPath('/chat-settings', {
      joinId: joinId || '',
      sessionId,
      title,
      avatarUrl: assistantAvatar,
      emoji,
      isCompanion: isCompanion ? 1 : 0,
    });
  // Replaces the page, so that going back doesn't lead through each chat that was switched away
  // from.
  const goTo = (params: object) => {
    close();
    router.replace({ pathname: '/agent-chat/[joinId]', params } as Href);
  };

  // Shows the answer at once, then lets the server's answer overrule it: if confirm is tapped and
  // "dismissed" comes back, the card ends up dismissed. When the request fails, the card returns
  // as it was before the tap, with its buttons.
  async function decide({ id, chatCard }: ChatMessage, action: 'confirm' | 'dismiss') {
    if (!chatCard) return;
    const status = action === 'confirm' ? 'confirmed' : 'dismissed';
    const put = (card: typeof chatCard) => conversation.change(id, () => ({ chatCard: card }));
    put({ ...chatCard, confirmed: action === 'confirm', dismissed: action === 'dismiss' });
    // A missing id gives NaN and an empty one gives 0; both are falsy, so such a card keeps its
    // answer on this page and no request is made.
    const card_id = Number(chatCard._dbId);
    if (!card_id) return;
    try {
      const { status: decided } = await setCardStatus({ card_id, status });
      put({ ...chatCard, confirmed: decided === 'confirmed', dismissed: decided === 'dismissed' });
    } catch (error) {
      put(chatCard);
      // The card is put back in any case, but the message is kept from popping up over another
      // screen.
      if (navigation.isFocused()) alertError('操作失败', error);
    }
  }

  // useThemeColor and useStore are called within this JSX, where each render reaches them. As
  // hooks they mustn't be moved into one of its conditional branches. In the subtitle, a provider
  // picked for this conversation comes before the assistant's preferred model.
  return (
    <Screen
      title={look?.remark || title}
      color={useThemeColor({}, 'background')}
      titleOpens={agents.length ? { label: '切换助手', onPress: () => open('agents') } : undefined}
      subtitle={
        joinId && !isCompanion
          ? `模型 · ${labelForProvider(models.data ?? [], provider || agent?.profile?.preferred_model?.trim())}`
          : undefined
      }
      subtitleOpens={{ label: '更换模型', onPress: () => open('models') }}
      right={<IconButton icon="settings-outline" label="聊天设置" onPress={openSettings} />}
      foot={
        <>
          <UploadBar progress={draft.progress} />
          <ChatInput
            inputText={draft.text}
            onChangeText={(text) => draft.put({ text })}
            onSend={send}
            onPickImage={draft.pickImageAttachment}
            onPickDocument={draft.pickDocumentAttachment}
            pendingFiles={draft.files}
            onRemoveFile={(place) => draft.put({ files: draft.files.toSpliced(place, 1) })}
            {...stage}
            showEvents={showsEvents}
            onToggleEvents={() => showEvents(!showsEvents)}
            showEventToggle={SHOWS_EVENT_TOGGLE}
            disclaimerText="内容由 AI 生成，仅供参考"
          />
        </>
      }
    >
      {isHome ? <HistoryRail onPress={() => open('history')} /> : null}
      <Connecting {...stage} onRetry={conversation.wake} />
      {showsEvents ? <EventPanel log={conversation.log} /> : null}
      <MadeFiles files={useStore(conversation.madeFiles)} />
      {isHome && !messages.length ? (
        <HomeWelcome disabled={stage.isConnecting} onPress={(prompt) => conversation.sendTurn(prompt)} />
      ) : (
        <Settled>
          <ChatMessageList
            ref={list}
            messages={visible(messages, 'agent_message')}
            isConnecting={stage.isConnecting}
            renderMessage={(message) => (
              <Message
                message={message}
                avatar={avatar}
                isLoading={stage.isLoading}
                foundIn={isHome ? '历史对话' : '我的 AI 助手'}
                openPlugin={openPluginCard}
                decide={decide}
                openPath={(path) => router.push(path as Href)}
                openWebPage={(url, name) => openWebPage({ url, name })}
                openSettings={openSettings}
              />
            )}
          />
        </Settled>
      )}
      <AgentPicker
        visible={opened === 'agents'}
        onClose={close}
        agents={agents}
        currentId={joinId}
        onOpenList={() => {
          // The open panel is state of this page, so it is closed before another page is opened
          // over it.
          close();
          openPath('/agent-list');
        }}
        onChoose={(next) => {
          // The draft moves to the next assistant's key before the route is replaced. Its text and
          // files also go along as params, the files as JSON because a param is text. The context
          // stays the same.
          draft.moveTo(`${next.id} ${contextType}`);
          goTo({
            // A chat that was begun at home stays in the history of home, whichever assistant goes on with it.
            ...newChatWith(next, userId, isHome ? 'home' : undefined),
            contextType,
            autoPrompt: draft.text,
            initialFile: JSON.stringify(draft.files),
          });
        }}
      />
      <ProviderPicker
        visible={opened === 'models'}
        onClose={close}
        title="本页对话使用模型"
        models={models}
        none={{ title: '跟随聊天设置', hint: '使用设置页保存的默认或服务端默认' }}
        closeTitle="关闭"
        onChoose={(next) => {
          // The subtitle reads the same store, so it names the new model without further work.
          conversation.provider.set(next);
          close();
        }}
      />
      <HistoryDrawer
        visible={opened === 'history'}
        onClose={close}
        currentId={sessionId}
        onChoose={({ session_id, join_id }) => {
          const context = contextTypeOf(session_id);
          // Found only for a session of a different joined assistant. On a page with joinId 5, a
          // session of 8 gives 8 if that one is joined; a session of 5, or of one that isn't in
          // the list, goes on with the assistant of this page.
          const other = agents.find(({ id }) => id === join_id && id !== joinId);
          // Until the list has loaded, or if this assistant isn't in it, the route supplies the
          // few fields that are passed to chatWith.
          const same = agent ?? { id: joinId ?? 0, effective_name: title, agent: { emoji } };
          const params = other
            ? chatWith(other, session_id)
            : {
                ...chatWith(same, session_id),
                title,
                welcomeMessage,
                avatarUrl: assistantAvatar,
                isCompanion: isCompanion ? 1 : 0,
              };
          // A session whose context can't be told is not opened, and the drawer stays as it is.
          if (context) goTo({ ...params, contextType: context });
        }}
      />
    </Screen>
  );
}

/**
 * A web address comes before a path within the app. With neither, the description is all there is
 * to show; a path that resolves to no route is named in a message, so the tap is always answered.
 */
function openPluginCard({ title, description, miniprogramPath, webUrl }: PluginCard) {
  if (webUrl) return openWebPage({ url: webUrl, name: title });
  if (!miniprogramPath) return alert(title, description || '暂无更多信息');
  const route = resolveMiniProgramRoute(miniprogramPath);
  if (route) openPath(route.pathname, route.params);
  else alert(title, `暂未支持该内置页面:\n${miniprogramPath}`);
}

function HistoryRail({ onPress }: { onPress: () => void }) {
  const { text, border } = usePalette();
  return (
    <View style={[styles.rail, { borderColor: border }]}>
      <Tap
        label="历史对话"
        onPress={() => {
          // The keyboard is sent away first, so that it doesn't stay up beside the drawer.
          Keyboard.dismiss();
          onPress();
        }}
        style={styles.history}
      >
        <Icon name="reorder-three-outline" size={20} color={text} />
        <ThemedText style={styles.railText}>历史对话</ThemedText>
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  rail: { flexDirection: 'row', borderBottomWidth: StyleSheet.hairlineWidth, paddingHorizontal: 16 },
  history: { height: 40, flexDirection: 'row', alignItems: 'center', gap: 6 },
  railText: { fontSize: 14 },
});
