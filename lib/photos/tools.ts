/*
 * Holds the data behind two photo tools, an ID photo and a document scan: background choices,
 * prompts and the words shown on screen. The prompt for an ID photo is put together from the
 * background chosen, while the one for a scan is a fixed text. Nothing here uploads or draws.
 */
import type { IconName } from '@/lib/theme/icon-name';

type Background = {
  key: string;
  label: string;
  /**
   * `promptZh` repeats this value in words for every opaque background, so both have to change
   * together.
   */
  color: string;
  /** Of words that stand on it. */
  ink?: string;
  /**
   * Ends with its own full stop, because `buildIdPhotoPrompt` goes straight on with another
   * sentence.
   */
  promptZh: string;
};

/**
 * The tuple type promises at least one entry, so the first can be read without a check for
 * undefined.
 */
export const ID_PHOTO_BACKGROUNDS: [Background, ...Background[]] = [
  {
    key: 'blue',
    label: '蓝底',
    color: '#438EDB',
    ink: '#ffffff',
    promptZh: '标准证件照蓝色纯色背景（色相近 #438EDB），背景均匀无渐变脏点、无边框无杂物。',
  },
  {
    key: 'white',
    label: '白底',
    color: '#FFFFFF',
    ink: '#1f2937',
    promptZh: '标准纯白或近白单色背景（色相近 #FFFFFF），背景均匀无阴影脏点。',
  },
  {
    key: 'red',
    label: '红底',
    color: '#D9281E',
    ink: '#ffffff',
    promptZh: '标准证件照红色纯色背景（色相近 #D9281E），背景均匀无杂物。',
  },
  {
    key: 'gray',
    label: '灰底',
    color: '#D8D8D8',
    ink: '#1f2937',
    promptZh: '浅灰色单色纯色背景（色相近 #D8D8D8），柔和均匀。',
  },
  {
    key: 'transparent',
    label: '透明',
    color: 'transparent',
    promptZh:
      '输出人物头肩证件照半身像：完整抠出主体，背景为透明，发丝边缘自然无生硬锯齿，适合后期合成任意底色。',
  },
];

export const buildIdPhotoPrompt = ({ promptZh }: Background) =>
  `请依据上传照片中的人物生成一张规范的证件照效果：头肩比例适中、五官清晰自然，可作轻微提亮与降噪，不改变人物神态与身份信息感。背景与成片要求：${promptZh} 不要多余物体、水印、文字框或非证件类装饰。`;

/**
 * Needs no choice from the learner, which suits a tool whose `isAtOnce` is true.
 */
export const DOC_SCAN_PROMPT =
  '将上传照片中的纸质文档、试卷、板书或手稿视为待扫描的原稿：自动透视校正（尽量拉平版面）、对齐裁边，消除明显阴影与不均匀光照，纸张呈现干净平整、接近扫描仪的白色纸面(#F8F9FA)，对比度适中，正文与图示线条清晰锐利、易读（可适当锐化降噪）；整体以高清黑白文稿扫描观感为主，对印章、手写彩笔等高亮信息可适度保留自然色彩但不过饱和。不改变原文排版与阅读顺序，严禁水印、贴纸或虚构装饰。输出单张铺满版面的扫描件。';

/** The tools that make a finished picture of a photo. What both do alike stands in `PhotoTool`. */
export const PHOTO_TOOLS = {
  idPhoto: {
    title: '一键证件照',
    hint: '左右滑动切换',
    original: '参考原图',
    result: '生成结果',
    badge: 'AI',
    /** Begins by itself once there is a picture. */
    isAtOnce: false,
    file: 'id-photo',
    saved: 'idphoto-save',
    signIn: '请先登录后再使用证件照',
    failed: '生成失败',
    busy: '上传并生成中…',
    making: '正在生成成片…',
    waiting: '点此页查看成片 · 可从左侧滑回来对比原图',
    glyph: 'image-outline' as IconName,
    none: '选择或拍摄照片，此处立即显示（上传仅在点击生成后）',
    swipe: '向左滑查看成片，向右滑回看参考图',
    tip: '说明：选好照片并确认底色后，再上传至云存储并由服务端「photo_cutout」模型根据提示词生成；模型可在管理后台绑定万相图生图/编辑模型。',
  },
  scan: {
    title: '拍照转扫描',
    hint: '自动扫描',
    original: '拍摄 / 原图',
    result: '扫描结果',
    badge: '扫描件',
    isAtOnce: true,
    file: 'doc-scan',
    saved: 'doc-scan-save',
    signIn: '请先登录后再使用扫描',
    failed: '扫描失败',
    busy: '扫描中…',
    making: '正在生成扫描稿…',
    waiting: '左滑本片查看扫描成品',
    glyph: 'document-text-outline' as IconName,
    none: '在下面选择相册或相机，选定后自动扫描',
    swipe: '左滑查看扫描件 · 选好图后即自动扫描',
    tip: '与「一键证件照」共用 photo_cutout 接口；导出将打开系统分享，可发往微信、邮件等。',
  },
};
/**
 * Taken from the keys, now 'idPhoto' and 'scan', so a tool added above widens it by itself.
 */
export type PhotoToolKind = keyof typeof PHOTO_TOOLS;
