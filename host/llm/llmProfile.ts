/** A language model and how to run it. */
export interface LlmProfile {
  filename: string;
  label: string;
  /** Minimum, in tokens. A larger size in the settings is used. */
  contextSize: number;
  /** Layers of the model that run on the graphics card; -1 for the server's default. The settings take precedence. */
  gpuLayers: number;
  startTimeoutMs: number;
}

const MODEL_QWEN: LlmProfile = {
  filename: 'Qwen3.5-9B-Q8_0.gguf',
  label: 'Qwen3.5-9B Q8',
  contextSize: 16384,
  gpuLayers: -1,
  startTimeoutMs: 60_000,
};

/** For small computers without a fast graphics card. */
const MODEL_GEMMA4_E2B: LlmProfile = {
  filename: 'google_gemma-4-E2B-it-Q4_K_M.gguf',
  label: 'Gemma 4 E2B Q4',
  contextSize: 8192,
  gpuLayers: 0,
  startTimeoutMs: 120_000,
};

/** The model to use on this computer: the small one on ARM Linux, such as a Raspberry Pi. */
export const getModelConfig = (platform: string = process.platform, arch: string = process.arch) =>
  platform === 'linux' && arch === 'arm64' ? MODEL_GEMMA4_E2B : MODEL_QWEN;
