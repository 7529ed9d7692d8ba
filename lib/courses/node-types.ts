type Kind = {
  /** Tells it from an ordinary lesson. */
  pill?: string;
  /** Its name where the learner chooses what to add. */
  choice?: string;
};

/** What an outline is made of. */
export const NODE_TYPES = {
  lesson: { choice: '课程' },
  practice: { choice: '练习', pill: '练习' },
  quiz: { choice: '测验', pill: '测验' },
  chapter: { choice: '目录' },
  checkpoint: { choice: '检测', pill: '检测' },
  boss: { pill: '挑战' },
  treasure: { pill: '奖励' },
  module: {},
  section: {},
} satisfies Record<string, Kind>;

export type NodeType = keyof typeof NODE_TYPES;

/** A server may know more of them. */
export const nodeKind = (node_type: string | null | undefined): Kind =>
  NODE_TYPES[(node_type ?? '').toLowerCase() as NodeType] ?? {};

export const NODE_CHOICES = Object.entries<Kind>(NODE_TYPES).flatMap(([value, { choice }]) =>
  choice ? { value, label: choice } : [],
);
