import { type RefAttributes, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { CardSkeleton } from '@/components/ui';
import type { Course, CourseNode } from '@/lib/api/courses';
import { type ChapterGroup, type ChapterRow, chaptersOf, flattenNodeForest } from '@/lib/courses/chapters';
import { openLesson, tellLocked } from '@/lib/courses/open-lesson';
import { isLesson, lockedNodes } from '@/lib/courses/outline';
import { isGuideCourse } from '@/lib/courses/types';
import { useNodeRemoval } from '@/lib/courses/use-node-removal';
import type { Load } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';
import { useUnsaved } from '@/lib/use-unsaved';
import { AddButton } from './AddButton';
import { ChapterHead } from './ChapterHead';
import { DirectoryRow } from './DirectoryRow';
import { LessonNodeComponent } from './LessonNodeComponent';
import { NodeEditor } from './NodeEditor';
import type { Editing } from './NodeMenu';
import { OutlineList, type Page } from './OutlineList';

type Props = {
  page: Page;
  course: Course;
  load: Load<CourseNode[]>;
  isPreview: boolean;
  canEdit: boolean;
  /** Each row shows how it is changed. */
  isEditing: boolean;
  /** The row that a newcomer is pointed at. */
  marked: ({ id: number } & Pick<ViewProps, 'onLayout'> & RefAttributes<View>) | null;
  /** Loads anew what a change of the outline touches. */
  onChanged: () => Promise<unknown>;
};

/** The outline as a tree: chapters that open and close, with their lessons. */
export function LearningPath({
  page,
  course,
  load,
  isPreview,
  canEdit,
  isEditing,
  marked,
  onChanged,
}: Props) {
  const { cardBackground, border } = usePalette();
  const [closed, setClosed] = useState<ReadonlySet<string>>(new Set());
  const { changed: editing, keep: edit } = useUnsaved<Editing>('editing');
  const { remove, isGoing } = useNodeRemoval(onChanged);
  const nodes = load.data ?? [];
  const locked = isPreview ? lockedNodes(nodes) : new Set();

  const fold = (key: string) => {
    const next = new Set(closed);
    if (!next.delete(key)) next.add(key);
    setClosed(next);
  };
  const open = (node: CourseNode) => (locked.has(node.id) ? tellLocked() : openLesson(course, node));
  const showMenu = (node: CourseNode | undefined) =>
    canEdit && node ? () => edit({ step: 'menu', node }) : undefined;

  function draw({ chapter, row, isFirst }: Piece) {
    if (isFirst)
      return (
        <ChapterHead
          chapter={chapter}
          isOpen={!closed.has(chapter.key)}
          isPreview={isPreview}
          isGuide={isGuideCourse(course)}
          isEditing={isEditing}
          onPress={() => fold(chapter.key)}
          onEdit={showMenu(chapter.directory)}
        />
      );
    if (!row)
      return (
        <AddButton
          icon="add-circle-outline"
          title="添加节点"
          onPress={() => edit({ step: 'form', parent_id: chapter.directory?.id, node_type: 'lesson' })}
        />
      );
    const shared = {
      row,
      isEditing,
      onFold: () => fold(`row ${row.node.id}`),
      onEdit: showMenu(row.node),
    };
    if (!isLesson(row.node)) return <DirectoryRow {...shared} />;
    return (
      <LessonNodeComponent
        {...shared}
        isPreview={isPreview}
        isLocked={locked.has(row.node.id)}
        onPress={() => open(row.node)}
      />
    );
  }

  return (
    <>
      <OutlineList
        page={page}
        load={load}
        waiting={<Waiting />}
        data={load.data ? piecesOf(chaptersOf(nodes, canEdit), closed, canEdit) : []}
        renderItem={(piece) => (
          <View
            {...(marked && piece.row?.node.id === marked.id
              ? { ref: marked.ref, onLayout: marked.onLayout }
              : {})}
            style={[
              styles.piece,
              { backgroundColor: cardBackground, borderColor: border },
              piece.isFirst && styles.first,
              piece.isLast ? styles.last : styles.divided,
              (isGoing(piece.row?.node) || isGoing(piece.chapter.directory)) && styles.going,
            ]}
          >
            {draw(piece)}
          </View>
        )}
        foot={
          canEdit && load.data ? (
            <AddButton
              dashed
              icon="folder-open-outline"
              title="添加目录"
              onPress={() => edit({ step: 'form', node_type: 'chapter' })}
            />
          ) : null
        }
      />
      {editing ? (
        <NodeEditor
          editing={editing}
          onStep={edit}
          courseId={course.id}
          nodes={nodes}
          onChanged={onChanged}
          onRemove={remove}
        />
      ) : null}
    </>
  );
}

/** A piece of a chapter's card: its head, a row, or the button that adds one. */
type Piece = { key: string; chapter: ChapterGroup; row?: ChapterRow; isFirst: boolean; isLast: boolean };

function piecesOf(chapters: ChapterGroup[], closed: ReadonlySet<string>, canEdit: boolean): Piece[] {
  return chapters.flatMap((chapter) => {
    const rows = closed.has(chapter.key) ? [] : flattenNodeForest(chapter.inside, closed);
    const parts = [
      { key: `chapter ${chapter.key}` },
      ...rows.map((row) => ({ key: `row ${row.node.id}`, row })),
      ...(canEdit && !closed.has(chapter.key) ? [{ key: `add ${chapter.key}` }] : []),
    ];
    return parts.map((part, place) => ({
      ...part,
      chapter,
      isFirst: place === 0,
      isLast: place === parts.length - 1,
    }));
  });
}

const Waiting = () => (
  <View aria-label="加载中" style={styles.waiting}>
    {[0, 1].map((card) => (
      <CardSkeleton key={card} height={190} borderRadius={14} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  piece: { borderLeftWidth: 1, borderRightWidth: 1 },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  first: { borderTopWidth: 1, borderTopLeftRadius: 14, borderTopRightRadius: 14 },
  last: {
    borderBottomWidth: 1,
    borderBottomLeftRadius: 14,
    borderBottomRightRadius: 14,
    marginBottom: 12,
  },
  going: { opacity: 0.4, pointerEvents: 'none' },
  waiting: { gap: 12 },
});
