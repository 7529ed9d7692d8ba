/*
 * Plays whole conversations through the real conversation and socket code, with a fake WebSocket
 * in place of the network. `open` starts a conversation and opens its connection; a test then
 * sends frames as the server would, and reads the messages and the stage back. Time stands still
 * until a test advances it, which also lets waiting promises settle. Each reconnection makes a new
 * fake socket, so `FakeSocket.last` has to be looked up again after one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AgentWebSocket } from './agent-socket';
import { openConversation } from './conversation';
import { type ChatMessage, newMessage } from './messages';

/** A connection whose other end is the test. */
class FakeSocket {
  static all: FakeSocket[] = [];
  static get last() {
    return FakeSocket.all.at(-1) as FakeSocket;
  }
  sent: { id: string; method: string; params: Record<string, unknown> }[] = [];
  onopen = () => {};
  onmessage = (_event: { data: string }) => {};
  onerror = (_event: object) => {};
  onclose = (_event: { code: number; reason: string }) => {};
  constructor(readonly address: string) {
    FakeSocket.all.push(this);
  }
  isSilent = false;
  send(text: string) {
    const frame = JSON.parse(text);
    if (frame.method !== 'ping') this.sent.push(frame);
    else if (!this.isSilent) queueMicrotask(() => this.tell({ type: 'res', id: frame.id, ok: true }));
  }
  /**
   * Tells `onclose` at once, where a browser would do so later. `giveUpOn` has put in an empty
   * handler by then, so the loss is not counted twice.
   */
  close = () => this.drop(1000);
  drop = (code = 1006) => this.onclose({ code, reason: '' });
  tell = (frame: object) => this.onmessage({ data: JSON.stringify(frame) });
  event = (event: string, payload: object = {}) => this.tell({ type: 'event', event, payload });
  answer = (more: object = { ok: true }) => this.tell({ type: 'res', id: this.sent.at(-1)?.id, ...more });
}

beforeEach(() => {
  vi.useFakeTimers();
  FakeSocket.all = [];
  vi.stubGlobal('WebSocket', FakeSocket);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function open(messages = [newMessage('assistant', { content: '欢迎' })], stored: ChatMessage[] = []) {
  const conversation = openConversation({
    sessionId: 'agent_1',
    userId: 7,
    joinId: 1,
    contextType: '',
    chatMode: '',
    messages,
    read: async () => stored,
  });
  const end = conversation.start();
  // `start` renews the token before it connects, so there is no socket to open until those
  // promises have settled.
  await vi.advanceTimersByTimeAsync(0);
  FakeSocket.last.onopen();
  const said = () => conversation.messages.get().map(({ content }) => content);
  return { ...conversation, end, said };
}

test('a reply is put together from its pieces, and the end has the last word', async () => {
  const { sendTurn, said, stage } = await open();
  sendTurn(' 你好 ');
  const { last } = FakeSocket;
  expect(last.sent[0]).toMatchObject({
    method: 'chat',
    params: { message: '你好', session_id: 'agent_1', user_id: 7 },
  });
  last.answer();
  last.event('token', { token: '在' });
  last.event('message', { content: '我在' });
  last.event('token', { token: '呢' });
  expect([said().at(-1), stage.get().isLoading]).toEqual(['我在呢', true]);
  // An empty answer leaves the text as it is. It still ends the turn, so the token after it finds
  // no reply to go into.
  last.event('run_end', { answer: '' });
  last.event('token', { token: '！' });
  expect([said(), stage.get().isLoading]).toEqual([['欢迎', '你好', '我在呢'], false]);
});

test('a lost connection wipes nothing, and the reply goes on where it was', async () => {
  const { sendTurn, said, stage } = await open();
  sendTurn('问');
  FakeSocket.last.answer();
  FakeSocket.last.event('token', { token: '答' });
  FakeSocket.last.onerror({});
  FakeSocket.last.drop();
  expect([said().at(-1), stage.get()]).toEqual([
    '答',
    { isConnecting: true, isLoading: false, hasGivenUp: false },
  ]);
  await vi.advanceTimersByTimeAsync(1000);
  FakeSocket.last.onopen();
  const [first] = FakeSocket.all;
  // The question went out on the first socket; the second has sent nothing.
  const turn = first?.sent[0]?.params.turn;
  FakeSocket.last.event('resume', { answer: '答案', is_running: true, turn });
  expect(stage.get()).toMatchObject({ isConnecting: false, isLoading: true });
  FakeSocket.last.event('token', { token: '别处的', turn: 'another' });
  FakeSocket.last.event('run_end', { answer: '答案是', turn });
  expect(said()).toEqual(['欢迎', '问', '答案是']);
});

test('what was sent into a lost line is answered, or said not to have arrived, once the line is back', async () => {
  const { sendTurn, said, stage } = await open([]);
  for (const [asked, arrived, ends, isDead] of [
    ['一', true, '答一', true],
    ['二', false, '发送失败: 连接中断，请重新发送', true],
    ['三', true, '答一', false],
  ] as const) {
    sendTurn(asked);
    const { turn } = FakeSocket.last.sent.at(-1)?.params ?? {};
    FakeSocket.last.isSilent = isDead;
    // On a dead line the ping of second 20 fails at 25, and the new socket comes one second later,
    // at 26. On a live line pings are answered but the chat request is not: it times out at 120
    // seconds, and the new socket is there at 121.
    await vi.advanceTimersByTimeAsync(isDead ? 26_000 : 122_000);
    expect(stage.get().isLoading).toBe(false);
    FakeSocket.last.onopen();
    // With 'before' the server tells of another turn, so the stored messages decide. `read` gives
    // none here, and the question counts as not arrived.
    FakeSocket.last.event('resume', { answer: '答一', is_running: false, turn: arrived ? turn : 'before' });
    await vi.advanceTimersByTimeAsync(0);
    expect(said().at(-1)).toBe(ends);
  }
});

test('a card that stands there already doesn’t come twice', async () => {
  const card = { id: 'card_5', chatCard: { type: 'calendar', _dbId: 5 } };
  const { messages } = await open([newMessage('assistant', card)]);
  // Card 5 is found by its `_dbId` and replaced where it stands; only card 6 is added.
  FakeSocket.last.event('chat_card', { type: 'calendar', _db_id: 5 });
  FakeSocket.last.event('chat_card', { type: 'calendar', _db_id: 6 });
  expect(messages.get().map(({ chatCard }) => chatCard?._dbId)).toEqual([5, 6]);
});

test('a reply that was still being written when the chat was opened is shown to its end', async () => {
  const question = newMessage('user', { content: '问' });
  const reply = (content: string) => newMessage('assistant', { id: 't1', content });
  const whole = [question, reply('一半多了')];
  // While the reply is running, `resume` takes up message t1 and writes on in it. If it is
  // finished, the longer answer differs from the one shown, and the stored messages are read
  // instead.
  for (const isRunning of [true, false]) {
    const { said } = await open([question, reply('一半')], whole);
    FakeSocket.last.event('resume', { answer: '一半多了', is_running: isRunning, turn: 't1' });
    if (isRunning) {
      FakeSocket.last.event('token', { token: '，', turn: 't1' });
      expect(said()).toEqual(['问', '一半多了，']);
      FakeSocket.last.event('run_end', { answer: '一半多了', turn: 't1' });
    }
    await vi.advanceTimersByTimeAsync(0);
    expect(said()).toEqual(['问', '一半多了']);
  }
});

test('what is said elsewhere in the conversation is shown once it is whole, above what never arrived', async () => {
  const elsewhere = [
    newMessage('user', { content: '别处问' }),
    newMessage('assistant', { content: '别处答' }),
  ];
  const { sendTurn, said, unsent } = await open([], elsewhere);
  sendTurn('没到');
  FakeSocket.last.answer({ ok: false, error: '忙' });
  await vi.advanceTimersByTimeAsync(0);
  FakeSocket.last.event('chat_card', { type: 'calendar', _db_id: 1, turn: 'other' });
  // This turn was not begun here, so its end makes the page read the stored messages. The failed
  // question and its reply are kept below them.
  FakeSocket.last.event('run_end', { answer: '别处答', turn: 'other' });
  await vi.advanceTimersByTimeAsync(0);
  expect(said()).toEqual(['别处问', '别处答', '没到', '发送失败: 忙']);
  expect(unsent.get()).toEqual({ text: '没到', files: [] });
});

test('late news of an old turn change neither its reply nor the next turn', async () => {
  const { sendTurn, said, stage } = await open([]);
  sendTurn('一');
  FakeSocket.last.event('run_end', { answer: '答一' });
  sendTurn('二');
  await vi.advanceTimersByTimeAsync(119_000);
  FakeSocket.last.answer();
  // Question 一 was never answered, so its request times out now, at 120 seconds. By then the reply
  // belongs to 二, and the timeout must not fail it or drop the connection.
  await vi.advanceTimersByTimeAsync(2000);
  expect([said(), stage.get().isLoading]).toEqual([['一', '答一', '二', ''], true]);
  FakeSocket.last.event('error', { message: '忙' });
  sendTurn('三');
  FakeSocket.last.answer({ ok: false, error: '太长' });
  await vi.advanceTimersByTimeAsync(0);
  expect(said().slice(3)).toEqual(['错误: 忙', '三', '发送失败: 太长']);
});

test('a connection comes back five times, ever later, and never after it was closed', async () => {
  const socket = new AgentWebSocket({ sessionId: 'a b', token: 'secret' });
  socket.connect();
  expect(FakeSocket.last.address).toMatch(/\/ws\/agent\/a%20b\?token=secret$/);
  // No socket is opened in this loop, so the count of tries is not reset and the delay doubles
  // from 1 to 16 seconds. One millisecond short of it there must be no new socket yet.
  for (const [tries, seconds] of [1, 2, 4, 8, 16].entries()) {
    FakeSocket.last.drop();
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(FakeSocket.all).toHaveLength(tries + 1);
    await vi.advanceTimersByTimeAsync(1);
    expect(FakeSocket.all).toHaveLength(tries + 2);
  }
  FakeSocket.last.drop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect([FakeSocket.all.length, socket.hasGivenUp]).toEqual([6, true]);
  socket.connect();
  FakeSocket.last.onopen();
  const asked = socket.ping();
  // Closes before the fake's answer to the ping can run, so the request is still waiting and has
  // to be rejected.
  socket.close();
  await expect(asked).rejects.toThrow('WebSocket 断开');
  socket.connect();
  await vi.advanceTimersByTimeAsync(60_000);
  // Six from the first round and one from the `connect` after it; the call after `close` added
  // none.
  expect(FakeSocket.all).toHaveLength(7);
});
