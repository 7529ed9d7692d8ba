/*
 * Draws the input row of a chat, with the waiting files above it and an optional notice below.
 * Text and files belong to the caller: each keystroke, pick, removal and send is passed up, and
 * the row shows what comes back as props. Loading and connecting both hold back sending and
 * picking, while the field can still be written in.
 */
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon, IconButton, Spinner, Tap, ThemedText } from '@/components/ui';
import type { ChatAttachment } from '@/lib/api/agents';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';
import { imageIn } from './Message';

/**
 * Limits what can be entered in the field; the send button doesn't check the length again.
 */
const LONGEST = 4000;

type Props = {
  inputText: string;
  onChangeText: (text: string) => void;
  onSend: () => void;
  /**
   * Takes nothing and returns nothing here: a picked file shows up later through pendingFiles.
   */
  onPickImage: () => void;
  onPickDocument: () => void;
  /** Uploaded already, to go with the next message. */
  pendingFiles: ChatAttachment[];
  /**
   * Given the file's index in pendingFiles, so the caller has to remove from the same array in the
   * same order.
   */
  onRemoveFile: (place: number) => void;
  /**
   * Turns the send icon into a spinner, which isConnecting alone doesn't do.
   */
  isLoading: boolean;
  isConnecting: boolean;
  /** Whether what the assistant goes through is shown; asked for by a button, where there is one. */
  showEvents?: boolean;
  /**
   * Has an effect only where the button is shown, which it is unless showEventToggle is false.
   */
  onToggleEvents?: () => void;
  showEventToggle?: boolean;
  disclaimerText?: string;
};

/** The foot of a chat: what is about to be said, and the files that go with it. */
export function ChatInput({
  inputText,
  onChangeText,
  onSend,
  onPickImage,
  onPickDocument,
  pendingFiles,
  onRemoveFile,
  isLoading,
  isConnecting,
  showEvents = false,
  onToggleEvents = () => {},
  showEventToggle = true,
  disclaimerText,
}: Props) {
  const { text, icon, primary } = usePalette();
  // These two greys are given for light and dark here. The second serves both the file chips and
  // the send button while it can't be used.
  const fieldColor = useThemeColor({ light: '#f0f0f0', dark: '#333333' }, 'background');
  const idle = useThemeColor({ light: '#f5f5f5', dark: '#2a2a2a' }, 'background');
  // Leaves the text field alone, so the next message can be prepared while an answer is still
  // coming.
  const isBusy = isLoading || isConnecting;
  // Three spaces without a file can't be sent, but a file without text can. Trimming only decides
  // this; the text itself is not changed.
  const canSend = !isBusy && Boolean(inputText.trim() || pendingFiles.length);
  // The pick buttons turn grey together with being disabled, so that their colour tells their
  // state.
  const pickColor = isBusy ? icon : primary;
  // Files are keyed by cos_key, so no two waiting files should share one. Their strip lets taps
  // through while the keyboard is up, so a file can be removed with the first tap.
  return (
    <View>
      {pendingFiles.length ? (
        <ScrollView
          horizontal
          keyboardShouldPersistTaps="handled"
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.files}
        >
          {pendingFiles.map((file, place) => (
            <View key={file.cos_key} style={[styles.file, { backgroundColor: idle }]}>
              <Icon name={imageIn(file) ? 'image' : 'document'} size={18} color={primary} />
              <Text numberOfLines={1} style={[styles.fileName, { color: text }]}>
                {file.filename}
              </Text>
              <Tap label={`移除 ${file.filename}`} onPress={() => onRemoveFile(place)}>
                <Icon name="close-circle" size={16} color={icon} />
              </Tap>
            </View>
          ))}
        </ScrollView>
      ) : null}
      <View style={styles.row}>
        <IconButton
          icon="image-outline"
          label="添加图片"
          size={24}
          color={pickColor}
          disabled={isBusy}
          onPress={onPickImage}
        />
        <IconButton
          icon="document-outline"
          label="添加文件"
          size={24}
          color={pickColor}
          disabled={isBusy}
          onPress={onPickDocument}
        />
        <TextInput
          multiline
          numberOfLines={1}
          aria-label="消息"
          placeholder="输入消息..."
          placeholderTextColor={icon}
          maxLength={LONGEST}
          value={inputText}
          onChangeText={onChangeText}
          style={[styles.field, GROWS, { color: text, backgroundColor: fieldColor }]}
        />
        {showEventToggle ? (
          <IconButton
            icon={showEvents ? 'code-slash' : 'code-slash-outline'}
            label="执行过程"
            size={20}
            color={showEvents ? primary : icon}
            onPress={onToggleEvents}
          />
        ) : null}
        <Tap
          label="发送消息"
          disabled={!canSend}
          onPress={onSend}
          style={[styles.send, { backgroundColor: canSend ? primary : idle }]}
        >
          {isLoading ? (
            <Spinner color={primary} />
          ) : (
            <Icon name="send" size={18} color={canSend ? '#ffffff' : icon} />
          )}
        </Tap>
      </View>
      {disclaimerText ? <ThemedText style={styles.disclaimer}>{disclaimerText}</ThemedText> : null}
    </View>
  );
}

/** Phones let the field grow with its text; a browser has to be told. */
const GROWS = { fieldSizing: 'content' } as object;

/**
 * One line needs 21 and twice 9 of padding, so 39, and the minHeight of 40 brings the field level
 * with the send button. The 93 is the upper padding of 9 and four lines of 21. A change of
 * lineHeight or padding means working out both again. The row aligns to its end, so the buttons
 * stay at the bottom as the field grows.
 */
const styles = StyleSheet.create({
  files: { gap: 8, paddingBottom: 8 },
  file: { flexDirection: 'row', alignItems: 'center', gap: 6, borderRadius: 10, padding: 8 },
  fileName: { maxWidth: 100, fontSize: 12 },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 4, marginLeft: -10 },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 40,
    // Four lines, of which none is cut.
    maxHeight: 93,
    borderRadius: 20,
    paddingHorizontal: 14,
    paddingVertical: 9,
    fontSize: 15,
    lineHeight: 21,
  },
  send: {
    opacity: 1,
    width: 40,
    height: 40,
    marginLeft: 6,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
  disclaimer: { marginTop: 6, textAlign: 'center', fontSize: 11, lineHeight: 14, color: '#8e8e93' },
});
