// @vitest-environment node
import { expect, test } from 'vitest';
import type { Course, CourseNode } from '@/lib/api/courses';
import type { ContentItem } from '@/lib/api/library';
import type { QuizRoutingMeta } from '@/lib/api/study-items';
import { testServer } from '../test';

const { signIn } = await testServer({ seeded: true });

test('whoever signs up has a guide of their own, and all that it gives to learn opens', async () => {
  const { ask, default_guide_course_id: id } = await signIn();
  const own = (await ask<Course[]>('GET /learning/courses?include_public=false')).body;
  expect(own.map((course) => [course.id, course.course_type])).toEqual([[id, 'onboarding_guide']]);

  const outline = (await ask<CourseNode[]>(`GET /learning/courses/${id}/nodes`)).body;
  const lessons = outline.filter(({ node_type }) => node_type !== 'chapter');
  expect([outline.length, lessons.length]).toEqual([11, 8]);
  for (const lesson of lessons) {
    const { items = [] } = (await ask<CourseNode>(`GET /learning/nodes/${lesson.id}`)).body;
    const [{ content_id = 0, item_type = '' } = {}] = items;
    const { text_content } = (await ask<ContentItem>(`GET /study/contents/${content_id}`)).body;
    if (item_type === 'text') expect(text_content).toMatch(/。$/);
    else if (item_type === 'flashcard') {
      const deck = (await ask<{ total_count: number }>(`GET /study/contents/${content_id}/flashcards`)).body;
      expect(deck.total_count).toBe(5);
    } else {
      const quiz = (await ask<QuizRoutingMeta>(`GET /study/contents/${content_id}/quiz-routing`)).body;
      const bank = (await ask<{ items: unknown[] }>(`GET /question-banks/${quiz.bank_id}/items`)).body;
      expect(bank.items).toHaveLength(4);
    }
  }
}, 30_000);
