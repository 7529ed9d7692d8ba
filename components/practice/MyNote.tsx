/*
 * Shows the learner's note on a question in one of four forms: the editor, the kept note, a
 * loading error with retry, or an invitation to write. The note, its draft and its flags live in
 * the notes object passed in; the only state here is whether the learner asked to edit. An unsaved
 * draft opens the editor as well, so closing takes effect only when the draft is no longer dirty.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { ErrorBanner, Icon, Tap } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { QuestionNotes } from '@/lib/practice/use-question-notes';

type Props = { notes: QuestionNotes };

/** The learner's own note: an invitation to write one, the note as it is kept, or the editor. */
export function MyNote({ notes }: Props) {
  const { iconColor, accentText } = usePracticeLook();
  // Only half of the condition for the editor: `noteDirty` opens it too, so setting this to false
  // doesn't close it over unsaved text.
  const [editing, setEditing] = useState(false);
  // Judged by the stored note and not by the draft, so typing into an empty note doesn't make it
  // count as saved.
  const saved = Boolean(notes.currentItemNote.trim());
  // The order of the cases matters. The editor comes first so that a draft is never covered, and
  // the load error comes before the invitation so that a note that couldn't be loaded isn't
  // presented as one not yet written.
  return (
    <>
      <View style={styles.head}>
        <Icon name="document-text-outline" size={16} color={accentText} />
        <Text style={[styles.title, { color: accentText }]}>我的笔记</Text>
        {notes.noteDirty ? (
          <Text style={[styles.small, styles.unsaved]}>未保存</Text>
        ) : saved ? (
          <Text style={[styles.small, { color: iconColor }]}>已保存</Text>
        ) : null}
      </View>
      {editing || notes.noteDirty ? (
        <Editor notes={notes} saved={saved} onClose={() => setEditing(false)} />
      ) : saved ? (
        <Kept notes={notes} onEdit={() => setEditing(true)} />
      ) : notes.noteMissing ? (
        <ErrorBanner message="笔记加载失败" onRetry={notes.reloadNote} />
      ) : (
        <Invitation onPress={() => setEditing(true)} />
      )}
    </>
  );
}

/** An unsaved draft keeps the editor open, whoever closes it: after a failed save the text is still there. */
function Editor({ notes, saved, onClose }: Props & { saved: boolean; onClose: () => void }) {
  const { textColor, iconColor, borderColor, themePrimary, fontScale } = usePracticeLook();
  const { noteDraft, notePublicDraft: open, noteDirty, noteSaving } = notes;
  // The public switch stays disabled until `isNoteKnown`, so it can't be flipped from a setting
  // that isn't known yet. Clearing is possible when there is a stored note or typed text, saving
  // only when the draft has changed, and all three buttons are disabled while a save runs.
  return (
    <>
      <Tap
        role="switch"
        aria-checked={open}
        label="公开给刷友"
        disabled={!notes.isNoteKnown}
        onPress={notes.onToggleNotePublic}
        style={[
          styles.row,
          styles.framed,
          open ? { borderColor: `${themePrimary}40`, backgroundColor: `${themePrimary}10` } : { borderColor },
        ]}
      >
        <View style={styles.fill}>
          <Text style={[styles.title, { color: textColor }]}>公开给刷友</Text>
          <Text style={[styles.small, { color: iconColor }]}>
            开启后，其他人可在这道题下看到你的公开笔记。
          </Text>
        </View>
        <PublicBadge open={open} closedText="私密" />
      </Tap>
      <TextInput
        multiline
        aria-label="我的笔记"
        value={noteDraft}
        onChangeText={notes.onChangeNoteDraft}
        placeholder="记下易错点、关键词、自己的理解..."
        placeholderTextColor={`${iconColor}99`}
        style={[
          styles.framed,
          styles.input,
          { color: textColor, borderColor, fontSize: 14 * fontScale, lineHeight: 21 * fontScale },
        ]}
      />
      <View style={[styles.row, styles.buttons]}>
        <TextButton
          title="清空"
          disabled={noteSaving || !(saved || noteDraft.trim())}
          onPress={async () => {
            // Closing waits for the deletion, so the editor stays up meanwhile; if the call
            // rejects, the line after it isn't reached.
            await notes.onDeleteNote();
            onClose();
          }}
        />
        <TextButton
          title="取消"
          disabled={noteSaving}
          onPress={() => {
            // Closing alone wouldn't be enough after a change, since a dirty draft holds the
            // editor open; resetting the draft is the other half of cancelling.
            onClose();
            notes.onResetNoteDraft();
          }}
        />
        <Tap
          disabled={noteSaving || !noteDirty}
          onPress={() => {
            // Closing before the save is harmless because the dirty draft keeps the editor on
            // screen. Once the draft is no longer dirty the kept note takes over without another
            // step; after a failure that leaves it dirty, the editor is still there.
            onClose();
            notes.onSaveNote();
          }}
          style={[styles.save, { backgroundColor: noteDirty ? themePrimary : `${themePrimary}33` }]}
        >
          <Text style={styles.saveTitle}>{noteSaving ? '保存中...' : '保存笔记'}</Text>
        </Tap>
      </View>
    </>
  );
}

type ButtonProps = { title: string; disabled: boolean; onPress: () => void };

/**
 * The disabled state is shown by a grey title, while the style holds the opacity at 1.
 */
function TextButton({ title, disabled, onPress }: ButtonProps) {
  const { iconColor } = usePracticeLook();
  return (
    <Tap disabled={disabled} onPress={onPress} style={styles.textButton}>
      <Text style={{ color: disabled ? '#94a3b8' : iconColor }}>{title}</Text>
    </Tap>
  );
}

/**
 * Shows the draft, not the stored text. MyNote draws this only while `noteDirty` is false, so no
 * unsaved change can appear here as a kept note.
 */
function Kept({ notes, onEdit }: Props & { onEdit: () => void }) {
  const { textColor, accentText, fontScale } = usePracticeLook();
  return (
    <>
      <View style={[styles.row, styles.between]}>
        <PublicBadge open={notes.notePublicDraft} closedText="私密笔记" />
        <Tap onPress={onEdit}>
          <Text style={{ color: accentText }}>编辑笔记</Text>
        </Tap>
      </View>
      <Text selectable style={{ color: textColor, fontSize: 14 * fontScale, lineHeight: 22 * fontScale }}>
        {notes.noteDraft}
      </Text>
    </>
  );
}

/**
 * The caller words the private case, '私密' in the editor and '私密笔记' on the kept note; the public
 * wording is the same for both.
 */
function PublicBadge({ open, closedText }: { open: boolean; closedText: string }) {
  const { iconColor, themePrimary } = usePracticeLook();
  // The private fill is the icon colour with two hex digits of opacity appended, 22 or about 13%,
  // which works only if the theme gives six-digit hex colours.
  const look = open
    ? { color: '#ffffff', backgroundColor: themePrimary }
    : { color: iconColor, backgroundColor: `${iconColor}22` };
  return <Text style={[styles.badge, look]}>{open ? '已公开' : closedText}</Text>;
}

/**
 * The whole framed row is one Tap, so icon and both texts open the editor.
 */
function Invitation({ onPress }: { onPress: () => void }) {
  const { textColor, iconColor, borderColor, themePrimary } = usePracticeLook();
  return (
    <Tap onPress={onPress} style={[styles.row, styles.framed, { borderColor }]}>
      <View style={[styles.circle, { backgroundColor: `${themePrimary}18` }]}>
        <Icon name="create-outline" size={18} color={themePrimary} />
      </View>
      <View style={styles.fill}>
        <Text style={[styles.title, { color: textColor }]}>点击发表笔记</Text>
        <Text style={[styles.small, { color: iconColor }]}>记下这题的易错点、思路或自己的理解。</Text>
      </View>
    </Tap>
  );
}

/**
 * `title` grows, which pushes the saved or unsaved mark to the right end of the head. `badge`
 * hides its overflow so that the background of a Text is clipped to the rounded corners on iOS as
 * well, and the radius of `circle` is half its 36 width.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexGrow: 1, fontSize: 14, fontWeight: '600' },
  small: { fontSize: 12, lineHeight: 18 },
  unsaved: { color: '#f59e0b' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  between: { justifyContent: 'space-between' },
  framed: { borderWidth: 1, borderRadius: 10, padding: 10 },
  fill: { flex: 1 },
  input: { minHeight: 104, textAlignVertical: 'top' },
  buttons: { justifyContent: 'flex-end' },
  textButton: { opacity: 1, minHeight: 36, justifyContent: 'center', paddingHorizontal: 8 },
  save: { opacity: 1, minHeight: 36, justifyContent: 'center', borderRadius: 18, paddingHorizontal: 16 },
  saveTitle: { color: '#ffffff', fontWeight: '600' },
  badge: { overflow: 'hidden', borderRadius: 10, paddingHorizontal: 8, paddingVertical: 2, fontSize: 12 },
  circle: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
});
