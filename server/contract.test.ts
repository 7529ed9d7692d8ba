// @vitest-environment node
import { expect, test } from 'vitest';
import { CALLS, filled } from './calls';
import { testServer } from './test';

/**
 * `lib/api` holds all that the app and its remote server have agreed on. No screen makes these calls yet, so that the
 * server here leaves them out.
 */
const NOBODY_ASKS = `
POST /agent/chat/stream
GET /agent/plugins
GET /agent/settings
POST /agent/settings/join
DELETE /agent/{agent_id}/plugins/{plugin_id}
POST /agent/{agent_id}/plugins/{plugin_id}/install
POST /channels/{channel_id}/episodes/bulk-from-files
POST /channels/{channel_id}/filter-schema/infer
POST /channels/{channel_id}/mark-read
PUT /chat/proactive-messages/{message_id}/read
GET /content/categories
POST /feedback/check-feature
POST /learning/course-workflow/create
GET /learning/courses/by-session/{session}
DELETE /learning/nodes/{node_id}/bank-links/{link_id}
GET /learning/courses/categories
POST /learning/nodes/{node_id}/generate-cloze
POST /learning/nodes/{node_id}/generate-flashcards
POST /learning/nodes/{node_id}/generate-quiz
GET /news
GET /plugins/discover
GET /plugins/{plugin_id}
GET /plugins/{plugin_id}/feature-requests
POST /plugins/{plugin_id}/feature-requests
POST /schedules/schedules/{schedule_id}/complete
GET /study-group/groups/{group_id}
POST /study-group/groups/{group_id}/leave
GET /study-group/topics/{topic_id}
POST /study-group/topics/{topic_id}/unsubscribe
POST /study/contents/import-mindmap-file
GET /study/contents/{content_id}/quiz
POST /study/folders/{folder_id}/share
POST /study/generate/cloze
POST /study/generate/flashcard
POST /study/generate/knowledge-image
POST /study/generate/mindmap
POST /study/generate/quiz
GET /study/wordbook/market
GET /study/wordbook/word/{card_id}/tts
GET /study/wrong-answers
GET /subscriptions/contents
POST /subscriptions/contents/mark-all-read
GET /subscriptions/groups
GET /subscriptions/sources
POST /subscriptions/subscribe/source
GET /subscriptions/subscribe/sources
POST /templates/{template_id}/apply
POST /users/me/study-suggestions/generate
`;

const linesOf = (text: string) => text.trim().split('\n');

test('the server answers what the app asks', async () => {
  const { answers } = await testServer();
  const isAnswered = (call: string) => {
    const { method, path } = filled(call);
    return answers(method, path);
  };
  const known = linesOf(NOBODY_ASKS);
  expect(CALLS.length).toBeGreaterThan(250);
  expect(
    CALLS.filter((call) => !isAnswered(call) && !known.includes(call)),
    'has no route',
  ).toEqual([]);
  expect(
    known.filter((call) => isAnswered(call) || !CALLS.includes(call)),
    'is done: take it off the list above',
  ).toEqual([]);
});
