/*
 * Lets the learner pick the model that does the generating, in a selector that unfolds into a
 * list. The parent owns the value; this component holds just whether the list is open. Once the
 * models are loaded, an effect hands the one marked as chosen to the parent if it has no value
 * yet. Rows, selection and label are all matched through idOf, since the model objects themselves
 * differ between loads.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon, Spinner, Tap, ThemedText, useScreenSize } from '@/components/ui';
import { getAgentLlmModels } from '@/lib/api/agents';
import { loadable } from '@/lib/api/loadable';
import type { GenerateOptions } from '@/lib/generation/options';
import { useLoad } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * Three states: undefined while nothing is picked, null for the server's default, an object for a
 * certain model.
 */
type Model = GenerateOptions['llm'];
type Props = { isQuiz: boolean; value: Model; onChange: (model: Model) => void };
type Row = { model: Model; label: string; caption: string };

/**
 * null and undefined both give an empty string, so the default row shows as picked in either case.
 * The provider is part of the id because two providers may offer the same model_id.
 */
const idOf = (model: Model) => (model ? `${model.provider} / ${model.model_id}` : '');

/** Models that aren't meant for learners carry this word. */
const INTERNAL = '内部接入点';
/**
 * A model without a display_name passes the filter, as there is no name to find the word in.
 */
const readModels = loadable('models for learners', async () =>
  (await getAgentLlmModels.quietly()).filter(({ display_name }) => !display_name?.includes(INTERNAL)),
);

/** Which model makes it: the server's own choice, unless the learner has another. */
export function ModelPicker({ isQuiz, value, onChange }: Props) {
  const { border, mutedIcon, pageBackground } = usePalette();
  const { height } = useScreenSize();
  const models = useLoad(readModels, undefined, { fresh: true });
  const before = models.data?.find(({ is_chosen }) => is_chosen);
  // What shows is what is sent, whatever is chosen elsewhere meanwhile.
  useEffect(() => {
    // Only undefined is filled in. Testing for any falsy value would undo a pick of the system
    // default, which is null, after the next render. The effect has no dependency list, so it also
    // catches models that arrive late, and it rests once the parent holds a value.
    if (value === undefined && before) onChange(before);
  });
  const [isOpen, setOpen] = useState(false);
  // Until the models are there, the default is the sole row. An empty display_name gives way to
  // the model_id, and the caption is dropped where it would say the same thing twice.
  const rows: Row[] = [
    {
      model: null,
      label: '系统默认',
      caption: isQuiz ? '使用服务端默认出题模型配置' : '使用服务端 STUDY_GENERATOR 配置',
    },
    ...(models.data ?? []).map(({ provider, model_id, display_name }) => ({
      model: { provider, model_id },
      label: display_name || model_id,
      caption: provider === model_id ? '' : `${provider} · ${model_id}`,
    })),
  ];
  // This stays undefined when the value is no longer among the loaded models; the selector then
  // shows its id, so what will be sent remains visible.
  const chosen = value && rows.find(({ model }) => idOf(model) === idOf(value));

  // The open list takes 36% of the screen height up to 280: a height of 700 gives 252, while 844
  // would give about 304 and is cut to 280.
  return (
    <View style={styles.field}>
      <ThemedText type="label">生成模型</ThemedText>
      <ThemedText type="hint" style={styles.small}>
        默认使用服务端配置；展开后可选具体模型（仅含{isQuiz ? '练习题' : '记忆卡'}生成已支持的供应方）。
      </ThemedText>
      {models.data ? (
        <Tap
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
          style={[styles.selector, { borderColor: border, backgroundColor: pageBackground }]}
        >
          <ThemedText numberOfLines={1} style={styles.words}>
            {value ? (chosen?.label ?? idOf(value)) : '系统默认（服务端配置）'}
          </ThemedText>
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
        </Tap>
      ) : (
        <View style={styles.waiting}>
          <Spinner />
          <ThemedText type="hint">加载可用模型…</ThemedText>
        </View>
      )}
      {isOpen ? (
        <ScrollView
          nestedScrollEnabled
          role="radiogroup"
          aria-label="生成模型"
          style={[styles.list, { borderColor: border, maxHeight: Math.min(280, height * 0.36) }]}
        >
          {rows.map((row) => (
            <ModelRow
              key={idOf(row.model)}
              {...row}
              picked={idOf(row.model) === idOf(value)}
              onPress={() => {
                // The default row passes null here, which keeps the effect above from choosing for
                // the learner again.
                onChange(row.model);
                setOpen(false);
              }}
            />
          ))}
        </ScrollView>
      ) : null}
    </View>
  );
}

/**
 * The caption may be empty, and then no line is drawn for it.
 */
function ModelRow({ label, caption, picked, onPress }: Row & { picked: boolean; onPress: () => void }) {
  const { softBackground } = usePalette();
  return (
    <Tap
      role="radio"
      aria-checked={picked}
      onPress={onPress}
      style={[styles.model, picked && { backgroundColor: softBackground }]}
    >
      <ThemedText numberOfLines={2} style={styles.name}>
        {label}
      </ThemedText>
      {caption ? (
        <ThemedText type="hint" numberOfLines={1} style={styles.small}>
          {caption}
        </ThemedText>
      ) : null}
    </Tap>
  );
}

/**
 * The waiting line is as high as the selector, 44, so the form doesn't jump when the models
 * arrive.
 */
const styles = StyleSheet.create({
  field: { gap: 8 },
  small: { fontSize: 12 },
  selector: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 10,
  },
  words: { flex: 1, fontSize: 14 },
  waiting: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
  list: { flexGrow: 0, borderWidth: 1, borderRadius: 10 },
  model: { minHeight: 48, justifyContent: 'center', paddingHorizontal: 12, paddingVertical: 8 },
  name: { fontSize: 14 },
});
