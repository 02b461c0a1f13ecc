/*
 * Registers the parts of ECharts that the charts draw with, and two themes that differ only in
 * their bar colours, then hands on init. The registering happens while the module loads, so it is
 * done before a caller can get hold of init.
 */
import { BarChart } from 'echarts/charts';
import {
  GridComponent,
  LegendComponent,
  TitleComponent,
  TooltipComponent,
} from 'echarts/components';
import { init, registerTheme, use } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';

// Drawn as SVG, a chart takes its colours from the stylesheet and follows the look without being redrawn.
use([BarChart, GridComponent, LegendComponent, SVGRenderer, TitleComponent, TooltipComponent]);

const axisLabel = { color: 'var(--axis)', fontSize: 11, lineHeight: 14 };
/**
 * Defaults only: what a chart's own options say about the same setting wins.
 */
const DRESS = {
  categoryAxis: { axisLabel },
  valueAxis: { axisLabel, splitLine: { lineStyle: { color: 'var(--grid)' } } },
  bar: { barMaxWidth: 23, itemStyle: { borderRadius: 8 } },
  legend: { icon: 'circle', itemHeight: 8, itemWidth: 8, textStyle: { color: 'var(--c-medium)' } },
  tooltip: {
    confine: true,
    backgroundColor: 'var(--item)',
    borderColor: 'var(--line)',
    textStyle: { color: 'var(--text)' },
  },
};

// Chart passes this name to init, or the other one when it is dark, so a renaming must happen
// there too.
registerTheme('light', {
  ...DRESS,
  color: ['#37A2DA', '#9FE6B8', '#FFDB5C', '#FF9F7F', '#9D96F5', '#67E0E3'],
});
registerTheme('macarons', {
  ...DRESS,
  color: ['#2EC7C9', '#B6A2DE', '#5AB1EF', '#FFB980', '#D87A80', '#8D98B3'],
});

export { init };
