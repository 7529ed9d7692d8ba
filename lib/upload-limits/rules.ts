/*
 * Sorts a file into a category, finds the limit of that category for the current tier, and says in
 * words why a file is refused. Everything here is pure: the config comes in as an argument and
 * results go out as plain objects. Both checks begin with categorizeUploadFile, but they read a
 * limit of 0 differently. precheckPickedFile takes it as no limit, validateUploadFile as a
 * category that isn't allowed whenever there is a config.
 */
import { extensionOf } from '@/lib/file-names';

export const FILE_CATEGORIES = ['document', 'audio', 'video', 'image', 'text', 'apkg'] as const;
export type FileCategory = (typeof FILE_CATEGORIES)[number];

export const UPLOAD_LIMIT_ERROR_CODES = {
  FILE_TOO_LARGE: 'UPLOAD_FILE_TOO_LARGE',
  TYPE_NOT_ALLOWED: 'UPLOAD_TYPE_NOT_ALLOWED',
} as const;

/** The most bytes of one file; a category that is missing or 0 is not taken at all. */
type Limits = Partial<Record<FileCategory, number>>;
export type UploadLimitsConfig = {
  /** By tier, as the server names them. */
  limits: Record<string, Limits>;
  current_tier: string;
  current_limits: Limits;
};

export type UploadFile = { name?: string; type?: string; size?: number };
export type UploadCheckResult = {
  ok: boolean;
  code?: (typeof UPLOAD_LIMIT_ERROR_CODES)[keyof typeof UPLOAD_LIMIT_ERROR_CODES];
  message?: string;
  category: FileCategory;
  limitBytes: number;
};

const ENDINGS: Record<FileCategory, string> = {
  document: 'pdf doc docx ppt pptx xls xlsx rtf xmind',
  text: 'opml txt md markdown csv json xml html htm yaml yml log ini cfg conf py js ts java c cpp h go rs rb php swift kt scala r sql css',
  image: 'jpg jpeg png gif webp bmp svg ico heic heif tiff tif',
  audio: 'mp3 wav ogg flac aac m4a wma',
  video: 'mp4 webm avi mov mkv wmv flv m4v',
  apkg: 'apkg',
};
/**
 * ENDINGS turned round for lookup, from 'heic' to 'image'. An ending must stand under one category
 * only, for a later entry would replace an earlier one.
 */
const categoryOfEnding = new Map(
  FILE_CATEGORIES.flatMap((category) => ENDINGS[category].split(' ').map((ending) => [ending, category])),
);
/**
 * Tried in order against a type already trimmed and in lower case. The application types must
 * match to their end, the others by their beginning.
 */
const TYPES: [RegExp, FileCategory][] = [
  [/^image\//, 'image'],
  [/^audio\//, 'audio'],
  [/^video\//, 'video'],
  [/^(text\/|application\/(json|xml)$)/, 'text'],
];

/** The ending of the name decides, then the type; whatever remains is a document. */
export function categorizeUploadFile({ name = '', type = '' }: UploadFile): FileCategory {
  const mime = type.trim().toLowerCase();
  return (
    categoryOfEnding.get(extensionOf(name)) ??
    TYPES.find(([pattern]) => pattern.test(mime))?.[1] ??
    'document'
  );
}

export function formatUploadLimitBytes(bytes: number) {
  // NaN, infinite and negative numbers become 0 and so read 0 MB.
  const megabytes = bytes > 0 && Number.isFinite(bytes) ? bytes / 1024 ** 2 : 0;
  // Dividing by 102.4 and then by 10 leaves one decimal: 1536 MB gives 15, then 1.5 GB.
  if (megabytes >= 1024) return `${Math.round(megabytes / 102.4) / 10} GB`;
  // The `&&` keeps a true 0 from being raised to 1.
  return `${megabytes && Math.max(1, Math.round(megabytes))} MB`;
}

export const tooLargeText = (size: number, limit: number) =>
  `文件 ${formatUploadLimitBytes(size)} 超过上限 ${formatUploadLimitBytes(limit)}`;

/**
 * Answers 0 for whatever gives no usable limit: no config, an unknown tier, a missing category, or
 * a number that isn't finite and positive. Callers need to test only for 0. It looks the tier up
 * in `limits` and doesn't read `current_limits`.
 */
export function limitBytesOf(config: UploadLimitsConfig | null, category: FileCategory) {
  const limit = config?.limits[config.current_tier]?.[category];
  return typeof limit === 'number' && Number.isFinite(limit) && limit > 0 ? limit : 0;
}

type PickedCheckResult =
  | { ok: true; category: FileCategory }
  | { ok: false; category: FileCategory; reason: 'unknown_size' | 'too_large'; message: string };

/** Whether a file that was picked may be that large. Without a limit it may be of any size. */
export function precheckPickedFile(file: UploadFile, limitBytes: number): PickedCheckResult {
  const category = categorizeUploadFile(file);
  const { size } = file;
  if (!(limitBytes > 0)) return { ok: true, category };
  // An unknown size is refused here, whereas validateUploadFile counts it as 0 and lets it pass.
  if (typeof size !== 'number') {
    const message = '无法获取该文件大小，请换个文件或从「文件」App 选择';
    return { ok: false, category, reason: 'unknown_size', message };
  }
  if (size <= limitBytes) return { ok: true, category };
  return { ok: false, category, reason: 'too_large', message: tooLargeText(size, limitBytes) };
}

/** Without a config every file passes here: then the server's own check decides. */
export function validateUploadFile(file: UploadFile, config: UploadLimitsConfig | null): UploadCheckResult {
  const category = categorizeUploadFile(file);
  const limitBytes = limitBytesOf(config, category);
  const { FILE_TOO_LARGE, TYPE_NOT_ALLOWED } = UPLOAD_LIMIT_ERROR_CODES;
  // Must come before the size is compared, or a category without a limit would be reported as too
  // large instead of not allowed.
  if (config && !limitBytes)
    return { ok: false, code: TYPE_NOT_ALLOWED, message: '当前不支持此文件类型', category, limitBytes };
  const { size = 0 } = file;
  if (!config || !(size > limitBytes)) return { ok: true, category, limitBytes };
  return { ok: false, code: FILE_TOO_LARGE, message: tooLargeText(size, limitBytes), category, limitBytes };
}
