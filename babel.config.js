module.exports = (api) => {
  api.cache.using(() => process.env.NODE_ENV);
  return {
    presets: ['babel-preset-expo'],
    // Node's own import() knows neither the stand-ins of a test nor the modules that it has read.
    env: { test: { plugins: ['@babel/plugin-transform-dynamic-import'] } },
  };
};
